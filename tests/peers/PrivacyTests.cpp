#include "connector/PrivacyRequests.h"
#include "peers/backend/FreeProducts.h"
#include "peers/backend/Packs.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/objects/Scenes.h"
#include "platform/text/Guid.h"
#include "tests/support/Player.h"

#include <archive.h>
#include <archive_entry.h>
#include <sys/stat.h>

#include <fstream>
#include <sstream>
#include <thread>

using namespace OstrelConnector;

// Ann's number is one that nothing else in the database has by chance.
class PrivacyTest : public testing::Test {
protected:
    static constexpr int64_t Day = Privacy::Week / 7;
    static constexpr int64_t AnnsId = 7'000'001;

    PrivacyTest()
    {
        database.Run("INSERT INTO sqlite_sequence (name, seq) VALUES ('players', ?)", {AnnsId - 1});
        ann = std::make_unique<Player>(backend, "anns-phone");
        bob = std::make_unique<Player>(backend, "bobs-phone");
        EXPECT_EQ(ann->id, AnnsId);
    }
    ~PrivacyTest() override { std::filesystem::remove_all(folder); }

    std::shared_ptr<Backend> MakeBackend()
    {
        const World world;
        std::filesystem::create_directories(outbox);
        return std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current(),
                                                          .database = folder / "backend.sqlite",
                                                          .clock = [this] { return now; },
                                                          .privacy = {.outbox = outbox}});
    }
    std::shared_ptr<PrivacyResponse> AskForCopy(const std::string& email)
    {
        RequestDataDumpRequest request;
        request.email = email;
        return Ask(*ann, request);
    }
    void LeaveTraces()
    {
        const int64_t bobsId = bob->id;
        backend->GetFriendships().Invite(AnnsId, bobsId);
        backend->GetFriendships().Invite(bobsId, AnnsId);
        const int64_t chat = backend->GetChats().FindOrStart({AnnsId, bobsId});
        backend->GetChats().Write(chat, AnnsId, "a secret", false, now);
        backend->GetChats().Write(chat, bobsId, "of us two", false, now);
        Books& books = backend->GetPlayers().GetBooks();
        for (const int64_t player : {AnnsId, bobsId}) {
            books.Book(player, 1, 40, "match", now);
            books.AddToInventory(player, "b_mirror", 1);
            books.Claim(player, "gift", "moon", now);
            books.StoreAnswer(player, "request", "answer", now);
        }
        books.Claim(bobsId, InvitedFriendsRule, std::to_string(AnnsId), now);
        Referrals& referrals = backend->GetReferrals();
        for (const auto& [inviter, invited] : {std::pair{AnnsId, bobsId}, {bobsId, AnnsId}}) {
            referrals.OnLinkOpened(referrals.GetCode(inviter), "here", now);
            referrals.OnNewPlayer(invited, "here", now);
        }
        Packs(books).Open(AnnsId, "premium", 1, 60);
        backend->GetPictures().CreateUpload(AnnsId);
        backend->GetPlayers().MakeAccountToken(AnnsId, now);
        database.Run("INSERT INTO pictures (player, picture, tag) VALUES (?, 'face', 'tag')", {AnnsId});
        database.Run("INSERT INTO images (name, player, picture, tag) VALUES ('a', ?, 'boat', 'tag')", {AnnsId});
        database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, 1, 'StartGame', '[]')", {AnnsId});
        const std::vector<KeyValue> tracks{{"opponentUserId", std::to_string(AnnsId)},
                                           {"friendUserID", std::to_string(AnnsId)}};
        database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, 1, 'StartGame', ?)",
                     {bobsId, WriteJson(tracks)});
    }
    // Every place of the database that holds the number, in whatever column or text.
    std::set<std::string> FindAnn()
    {
        std::set<std::string> places;
        for (const Database::Row& table : database.Run("SELECT name FROM sqlite_schema WHERE type = 'table'"))
            for (const Database::Row& row : database.Run("SELECT * FROM " + table.Text(0)))
                for (size_t column = 0; column < row.values.size(); ++column)
                    if (row.Integer(column) == AnnsId ||
                        row.Text(column).find(std::to_string(AnnsId)) != std::string::npos)
                        places.insert(table.Text(0));
        places.erase("sqlite_sequence"); // so that nobody gets the number again
        return places;
    }
    std::string ReadLetter()
    {
        std::ostringstream text;
        text << std::ifstream(outbox / (std::to_string(AnnsId) + ".eml")).rdbuf();
        return text.str();
    }

    int64_t now = 1'767'225'600'000;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid(), outbox = folder / "outbox";
    std::shared_ptr<Backend> backend = MakeBackend();
    Database& database = backend->GetPlayers().GetDatabase();
    std::unique_ptr<Player> ann, bob;
};

TEST_F(PrivacyTest, WhoIsForgottenLeavesNoRow)
{
    LeaveTraces();
    AskForCopy("ann@example.org");
    EXPECT_GE(FindAnn().size(), 17u);
    const std::filesystem::path aside = folder / "backend.sqlite.damaged2";
    std::ofstream(aside) << "with her rows";
    const int64_t bobsMoney = backend->GetPlayers().GetBooks().GetBalance(bob->id, 1);

    EXPECT_EQ(Ask(*ann, RequestDataRemovalRequest())->dataRemovalStatus->GetState(), DataRequestState::Pending);
    now += 6 * Day;
    EXPECT_FALSE(Ask(*ann, CancelDataRemovalRequest())->HasDataRemovalStatus());
    now += 2 * Day;
    EXPECT_FALSE(Ask(*ann, GetPrivacyRequestStatusRequest())->HasDataRemovalStatus()) << "taken back";

    Ask(*ann, RequestDataRemovalRequest());
    now += 6 * Day;
    Ask(*ann, RequestDataRemovalRequest()); // again: the week has begun already
    now += Day - 1;
    Ask(*ann, GetPrivacyRequestStatusRequest());
    now += 1;
    Ask(*bob, GetPrivacyRequestStatusRequest());
    EXPECT_FALSE(FindAnn().empty()) << "she is playing";
    EXPECT_TRUE(std::filesystem::exists(aside));
    now += Day;
    Ask(*bob, GetPrivacyRequestStatusRequest());
    EXPECT_EQ(FindAnn(), std::set<std::string>{});
    EXPECT_FALSE(std::filesystem::exists(aside));
    EXPECT_EQ(ReadLetter(), "");
    EXPECT_TRUE(backend->GetFriendships().ListFriends(bob->id).empty());
    EXPECT_EQ(backend->GetPlayers().GetBooks().CountClaims(bob->id, InvitedFriendsRule), 1);
    EXPECT_EQ(backend->GetPlayers().GetBooks().GetBalance(bob->id, 1), bobsMoney);
    EXPECT_FALSE(Ask(*ann, GetPrivacyRequestStatusRequest())) << "the session has ended";
}

namespace {

// As the player's program for archives does; empty if it can't.
std::string ReadFirstFile(const std::string& zip, const std::string& password)
{
    const std::unique_ptr<archive, decltype(&archive_read_free)> opened(archive_read_new(), archive_read_free);
    archive_read_support_format_zip(opened.get());
    archive_read_add_passphrase(opened.get(), password.c_str());
    archive_read_open_memory(opened.get(), zip.data(), zip.size());
    archive_entry* file = nullptr;
    if (archive_read_next_header(opened.get(), &file) != ARCHIVE_OK) return "";
    std::string content(1 << 20, '\0');
    const la_ssize_t size = archive_read_data(opened.get(), content.data(), content.size());
    return size < 0 ? "" : content.substr(0, static_cast<size_t>(size));
}

} // namespace

TEST_F(PrivacyTest, TheCopyIsLockedWithThePasswordOfTheStatus)
{
    LeaveTraces();
    EXPECT_FALSE(AskForCopy("ann@example.org\r\nBcc: eve@example.org"));
    const auto status = AskForCopy("ann@example.org")->dataRequestStatus;
    EXPECT_EQ(status->GetState(), DataRequestState::Ready);
    EXPECT_EQ(status->password->size(), 14u);

    const std::string letter = ReadLetter();
    EXPECT_TRUE(letter.starts_with("To: ann@example.org\r\n"));
    EXPECT_EQ(letter.find(*status->password), std::string::npos);
    std::string attached = letter.substr(letter.find("tarnwick.zip"));
    attached = attached.substr(attached.find("\r\n\r\n") + 4);
    attached.resize(attached.find("--"));
    std::erase_if(attached, [](char c) { return c == '\r' || c == '\n'; });
    const std::string archive = FromBase64(attached).value();
    EXPECT_NE(ReadFirstFile(archive, *status->password).find("a secret"), std::string::npos);
    EXPECT_EQ(ReadFirstFile(archive, "guess"), "");

    now += 7 * Day;
    const auto expired = Ask(*ann, GetPrivacyRequestStatusRequest())->dataRequestStatus;
    EXPECT_EQ(expired->GetState(), DataRequestState::Expired);
    EXPECT_FALSE(expired->HasPassword());
    EXPECT_EQ(expired->email, "ann@example.org");
}

// The letter goes into a pipe, which takes no more than is read from it.
TEST_F(PrivacyTest, TheMatchesGoOnWhileACopyIsPacked)
{
    database.Run("INSERT INTO images (name, player, picture, tag) VALUES ('a', ?, hex(randomblob(200000)), 'tag')",
                 {AnnsId});
    const std::filesystem::path letter = outbox / ".unfinished";
    ASSERT_EQ(mkfifo(letter.c_str(), 0600), 0);
    std::thread request([this] {
        const World::Scope scope(ann->world);
        EXPECT_TRUE(AskForCopy("ann@example.org")->HasDataDumpStatus());
    });
    std::ifstream pipe(letter);
    std::string line;
    std::getline(pipe, line);
    std::unique_lock match(backend->Lock(), std::try_to_lock);
    EXPECT_TRUE(match.owns_lock());
    if (match) match.unlock();
    while (std::getline(pipe, line)) {
    }
    request.join();
}

TEST_F(PrivacyTest, TheHelpDeskAndTheTermsSpeakSixLanguages)
{
    std::set<std::string> pages;
    for (const std::string_view language : LanguageNames) {
        const HttpReply terms = backend->Get("/terms/" + std::string(language), "");
        EXPECT_EQ(terms.status, 200);
        EXPECT_NE(terms.body.find(": 7)"), std::string::npos) << "the days until one is forgotten";
        pages.insert(terms.body);
        EXPECT_EQ(backend->Get("/api/v2/help_center/" + std::string(language) + "/categories.json", "").status, 200);
    }
    EXPECT_EQ(pages.size(), LanguageNames.size());
    for (const char* path :
         {"/", "/terms", "/api/v2/help_center/en", "/api/v2/help_center/en/categories/0/sections.json",
          "/api/v2/help_center/en/sections/-1/articles.json",
          "/api/v2/help_center/en/sections/99999999999999999999/articles.json"})
        EXPECT_EQ(backend->Get(path, "").status, 404) << path;
}
