/*
 * Checks how the backend deletes a player's data, e-mails a copy of it under a password, and
 * serves its terms and help pages. The fixture gives each test its own folder, database and
 * outbox, and a clock that reads `now`, so that a test lets days pass by raising that number.
 * Requests go to the backend as one of the two players, while the setup and many checks go
 * straight to the same database and outbox. A deletion that has become due happens during a later
 * request, so a test first moves the time and then sends one.
 */
#include "connector/PrivacyRequests.h"
#include "peers/backend/FreeProducts.h"
#include "peers/backend/Packs.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/log/Log.h"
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

// Two players, Ann and Bob. Ann's id is so unusual that it finds her data anywhere in the database.
class PrivacyTest : public testing::Test {
protected:
    // In milliseconds, like `now`.
    static constexpr int64_t Day = Privacy::Week / 7;
    static constexpr int64_t AnnsId = 7'000'001;

    // The members at the end of the class are initialized before this body runs, so the backend
    // and its database exist here, but no player yet.
    PrivacyTest()
    {
        const int64_t latestId = AnnsId - 1; // the next player, Ann, gets the id after it
        // SQLite gives a new row of an AUTOINCREMENT table the number after the one stored here.
        // With 7000000 stored, Ann gets 7000001 and Bob 7000002, so Ann has to be created first.
        // Bob's id doesn't contain hers, so a search for her digits doesn't find his rows.
        database.Run("INSERT INTO sqlite_sequence (name, seq) VALUES ('players', ?)", {latestId});
        ann = std::make_unique<Player>(backend, "anns-phone");
        bob = std::make_unique<Player>(backend, "bobs-phone");
        EXPECT_EQ(ann->id, AnnsId);
    }
    // Runs before the members are destroyed, so the folder goes while the backend still exists.
    // POSIX systems allow the deletion of a file that is still open.
    ~PrivacyTest() override { std::filesystem::remove_all(folder); }

    // The clock captures `this` and reads `now` at each call, so a change of `now` takes effect at
    // once, and the backend must not be used after the fixture is gone. Creating the outbox also
    // creates the folder around it, in which the database file is placed.
    std::shared_ptr<Backend> MakeBackend()
    {
        const World world;
        std::filesystem::create_directories(outbox);
        return std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current(),
                                                          .database = folder / "backend.sqlite",
                                                          .clock = [this] { return now; },
                                                          .privacy = {.outbox = outbox}});
    }
    // Always asks as Ann. The result is null if the backend refuses the address or can't write the
    // e-mail, so a test that expects success may use it directly, and the others check it first.
    std::shared_ptr<PrivacyResponse> AskForCopy(const std::string& email)
    {
        RequestDataDumpRequest request;
        request.email = email;
        return Ask(*ann, request);
    }
    // Stores data of Ann in every table, and some of Bob that refers to her.
    void FillEveryTable()
    {
        const int64_t bobsId = bob->id;
        // Each invites the other, so that Ann's id is stored both as the sender's and as the
        // receiver's.
        backend->GetFriendships().Invite(AnnsId, bobsId);
        backend->GetFriendships().Invite(bobsId, AnnsId);
        const int64_t chat = backend->GetChats().FindOrStart({AnnsId, bobsId});
        backend->GetChats().Write(chat, AnnsId, "a secret", Chats::WrittenBy::Player, now);
        backend->GetChats().Write(chat, bobsId, "of us two", Chats::WrittenBy::Player, now);
        Books& books = backend->GetPlayers().GetBooks();
        for (const int64_t player : {AnnsId, bobsId}) {
            books.Book(player, Coins, 40, "match", now);
            books.AddToInventory(player, "b_mirror", 1);
            books.Claim(player, "gift", "moon", now);
            books.StoreAnswer(player, "request", "answer", now);
        }
        // Here Ann's id is the text of a claim that belongs to Bob. Deleting the whole row would
        // take away a reward that he has earned, so the deletion has to remove the id and still
        // keep the claim countable.
        books.Claim(bobsId, InvitedFriendsRule, std::to_string(AnnsId), now);
        Referrals& referrals = backend->GetReferrals();
        constexpr const char* Address = "10.0.0.7";
        // Each of the two is once the inviter and once the invited, so the deletion has to find
        // Ann in both roles.
        for (const auto& [inviter, invited] : {std::pair{AnnsId, bobsId}, {bobsId, AnnsId}}) {
            referrals.OnLinkOpened(referrals.GetCode(inviter), Address, now);
            referrals.OnNewPlayer(invited, Address, now);
        }
        Packs(books).Open(AnnsId, "premium", Coins, /*price=*/60);
        backend->GetPictures().CreateUpload(AnnsId);
        backend->GetPlayers().MakeAccountToken(AnnsId, now);
        database.Run("INSERT INTO pictures (player, picture, tag) VALUES (?, 'face', 'tag')", {AnnsId});
        database.Run("INSERT INTO images (name, player, picture, tag) VALUES ('a', ?, 'boat', 'tag')", {AnnsId});
        database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, 1, 'StartGame', '[]')", {AnnsId});
        // Ann's id is inside the JSON text of an event of Bob's, under two different keys. A
        // deletion that looks only at the column `player` would miss it.
        const std::vector<KeyValue> tracks{{"opponentUserId", std::to_string(AnnsId)},
                                           {"friendUserID", std::to_string(AnnsId)}};
        database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, 1, 'StartGame', ?)",
                     {bobsId, WriteJson(tracks)});
    }
    // Returns the tables that contain Ann's id, in any column or text.
    std::set<std::string> ListTablesWithAnn()
    {
        // Asks the schema for the tables, so a table that is added later is searched too. A column
        // counts if its number is Ann's id or if its text contains the digits, which also finds
        // ids within JSON. The table's name is joined into the statement because SQL can't take it
        // as a parameter.
        std::set<std::string> tables;
        for (const Database::Row& table : database.Run("SELECT name FROM sqlite_schema WHERE type = 'table'"))
            for (const Database::Row& row : database.Run("SELECT * FROM " + table.Text(0)))
                for (size_t column = 0; column < row.values.size(); ++column)
                    if (row.Integer(column) == AnnsId ||
                        row.Text(column).find(std::to_string(AnnsId)) != std::string::npos)
                        tables.insert(table.Text(0));
        tables.erase("sqlite_sequence"); // it remembers the last id, so that nobody gets it again
        return tables;
    }
    // Returns an empty text if the file doesn't exist, since a stream that failed to open yields
    // no characters. The deletion test relies on this to see that the e-mail is gone.
    std::string ReadEmail()
    {
        std::ostringstream text;
        text << std::ifstream(outbox / (std::to_string(AnnsId) + ".eml")).rdbuf();
        return text.str();
    }

    // The order of these members matters, as they are initialized from top to bottom:
    // `MakeBackend` needs both paths, and `database` refers to an object inside the backend.
    // Replacing `backend` in a test would leave that reference dangling.
    int64_t now = 1'767'225'600'000; // the first day of 2026
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid(), outbox = folder / "outbox";
    std::shared_ptr<Backend> backend = MakeBackend();
    Database& database = backend->GetPlayers().GetDatabase();
    // Pointers, because the players may only be created once the constructor has set the next id.
    std::unique_ptr<Player> ann, bob;
};

TEST_F(PrivacyTest, DeletesAllRowsOfAPlayer)
{
    FillEveryTable();
    AskForCopy("ann@example.org");
    // Without this, the later check for an empty set would also pass if Ann's data had never been
    // stored.
    EXPECT_GE(ListTablesWithAnn().size(), 17u) << "`FillEveryTable` has left out a table";
    // Lies next to the database and has its name with an ending. It may hold rows of Ann that no
    // SQL statement can reach, so the whole file has to go when she is deleted.
    const std::filesystem::path damagedFile = folder / "backend.sqlite.damaged2";
    std::ofstream(damagedFile) << "an earlier database, which has rows of Ann";
    const int64_t bobsMoney = backend->GetPlayers().GetBooks().GetBalance(bob->id, Coins);

    EXPECT_EQ(Ask(*ann, RequestDataRemovalRequest())->dataRemovalStatus->GetState(), DataRequestState::Pending);
    now += 6 * Day;
    // Cancelled after 6 days. Two days later, 8 days after the request, the week would be over, so
    // the next check shows that nothing was left waiting.
    EXPECT_FALSE(Ask(*ann, CancelDataRemovalRequest())->HasDataRemovalStatus());
    now += 2 * Day;
    EXPECT_FALSE(Ask(*ann, GetPrivacyRequestStatusRequest())->HasDataRemovalStatus())
        << "the request was cancelled, and is still there";

    Ask(*ann, RequestDataRemovalRequest());
    now += 6 * Day;
    // The deletion at the end comes 8 days after the first of these requests, but only 2 days
    // after this one. If this one started the week anew, Ann would still be there.
    Ask(*ann, RequestDataRemovalRequest()); // a second request doesn't start the week anew
    now += Day - 1;
    Ask(*ann, GetPrivacyRequestStatusRequest()); // a sign that she is using the game
    // Now exactly 7 days have passed since the request, but Ann was active a millisecond ago,
    // which postpones the deletion. It happens a day later, when she has been away for a day and a
    // millisecond.
    now += 1;
    Ask(*bob, GetPrivacyRequestStatusRequest()); // any player's request makes the backend delete those who are due
    EXPECT_FALSE(ListTablesWithAnn().empty()) << "Ann was deleted while she uses the game";
    EXPECT_TRUE(std::filesystem::exists(damagedFile));
    now += Day;
    Ask(*bob, GetPrivacyRequestStatusRequest());
    EXPECT_EQ(ListTablesWithAnn(), std::set<std::string>{});
    EXPECT_FALSE(std::filesystem::exists(damagedFile));
    EXPECT_EQ(ReadEmail(), "");
    EXPECT_TRUE(backend->GetFriendships().ListFriends(bob->id).empty());
    // The claim is still counted, although the check of the tables has just shown that Ann's id is
    // no longer in it.
    EXPECT_EQ(backend->GetPlayers().GetBooks().CountClaims(bob->id, InvitedFriendsRule), 1)
        << "Bob has lost the reward for inviting Ann";
    EXPECT_EQ(backend->GetPlayers().GetBooks().GetBalance(bob->id, Coins), bobsMoney);
    EXPECT_FALSE(Ask(*ann, GetPrivacyRequestStatusRequest())) << "Ann's session is still valid";
}

namespace {

// Reads the archive with another program's code, as players do. Returns an empty text if the password is wrong.
std::string ReadFirstFile(const std::string& zip, const std::string& password)
{
    // Frees the reader on each way out, including the early return.
    const std::unique_ptr<archive, decltype(&archive_read_free)> opened(archive_read_new(), archive_read_free);
    archive_read_support_format_zip(opened.get());
    // This only registers the password. A wrong one shows when the data is read, which then
    // returns a negative number instead of a size.
    archive_read_add_passphrase(opened.get(), password.c_str());
    archive_read_open_memory(opened.get(), zip.data(), zip.size());
    archive_entry* file = nullptr;
    if (archive_read_next_header(opened.get(), &file) != ARCHIVE_OK) return "";
    // Room for one mebibyte; a longer file would be cut off there. The result is shortened to the
    // size that was read, as the rest is zeros.
    std::string content(1 << 20, '\0');
    const la_ssize_t size = archive_read_data(opened.get(), content.data(), content.size());
    return size < 0 ? "" : content.substr(0, static_cast<size_t>(size));
}

} // namespace

TEST_F(PrivacyTest, LocksTheCopyWithAPasswordThatOnlyTheStatusShows)
{
    FillEveryTable();
    EXPECT_FALSE(AskForCopy("ann@example.org\r\nBcc: eve@example.org"))
        << "an address has added a header to the e-mail";
    const auto status = AskForCopy("ann@example.org")->dataRequestStatus;
    EXPECT_EQ(status->GetState(), DataRequestState::Ready);
    EXPECT_EQ(status->password->size(), 14u); // three groups of four characters, with hyphens

    const std::string email = ReadEmail();
    EXPECT_TRUE(email.starts_with("To: ann@example.org\r\n"));
    EXPECT_EQ(email.find(*status->password), std::string::npos) << "the e-mail contains the password";
    // Takes the attachment out of the e-mail in steps: from its file name on, then from behind the
    // blank line that ends its headers, which is 4 characters long, up to the next boundary. Two
    // hyphens are enough to find that boundary, since standard Base64 has no hyphen. The line
    // breaks within the Base64 text go last.
    std::string attached = email.substr(email.find("tarnwick.zip"));
    attached = attached.substr(attached.find("\r\n\r\n") + 4);
    attached.resize(attached.find("--")); // ends the attachment
    std::erase_if(attached, [](char c) { return c == '\r' || c == '\n'; });
    const std::string archive = FromBase64(attached).value();
    EXPECT_NE(ReadFirstFile(archive, *status->password).find("a secret"), std::string::npos);
    EXPECT_EQ(ReadFirstFile(archive, "guess"), "");

    // The copy expires after exactly a week. The password disappears from the status then, but the
    // address stays.
    now += 7 * Day;
    const auto expired = Ask(*ann, GetPrivacyRequestStatusRequest())->dataRequestStatus;
    EXPECT_EQ(expired->GetState(), DataRequestState::Expired);
    EXPECT_FALSE(expired->HasPassword());
    EXPECT_EQ(expired->email, "ann@example.org");
}

TEST_F(PrivacyTest, LogsWhyAnEmailCannotBeWritten)
{
    const std::filesystem::path email = outbox / ".unfinished"; // gets its proper name once it is complete
    // Opening this file succeeds and writing to it fails, which tests the failure in the middle of
    // the work.
    std::filesystem::create_symlink("/dev/full", email);        // a device that is always full
    const Log::Capture log;
    EXPECT_FALSE(AskForCopy("ann@example.org"));
    EXPECT_FALSE(AskForCopy("no address"));
    // Removes only the link. The directory that takes its place makes the opening itself fail, the
    // second way in which writing can go wrong.
    std::filesystem::remove(email);
    std::filesystem::create_directory(email);
    EXPECT_FALSE(AskForCopy("ann@example.org"));
    for (const char* reason : {"No space left on device", "Is a directory"})
        EXPECT_TRUE(log.Contains("error: can't write " + email.string() + ": " + reason)) << reason;
    // Three requests have failed, but only two of them because of the server. The invalid address
    // is the sender's mistake, and must not look like an error in the log.
    EXPECT_EQ(log.Count("error: "), 2) << "an invalid address is logged as a fault of the server";
}

// The e-mail is written into a pipe, which holds up the writing until the test reads from it.
TEST_F(PrivacyTest, DoesntLockTheBackendWhilePackingACopy)
{
    // 200000 random bytes become 400000 hexadecimal digits, which can't be packed into much less
    // than half of that. This is far more than a pipe holds, by default 64 KiB on Linux, so the
    // writer gets stuck until the test reads on.
    database.Run("INSERT INTO images (name, player, picture, tag) VALUES ('a', ?, hex(randomblob(200000)), 'tag')",
                 {AnnsId});
    const std::filesystem::path email = outbox / ".unfinished";
    ASSERT_EQ(mkfifo(email.c_str(), 0600), 0);
    // Needs its own thread, since opening a pipe for writing waits until somebody opens it for
    // reading, and the other way round.
    std::thread request([this] {
        const World::Scope scope(ann->world);
        EXPECT_TRUE(AskForCopy("ann@example.org")->HasDataDumpStatus());
    });
    std::ifstream pipe(email);
    std::string line;
    // Once a line has arrived, the backend is surely in the middle of writing the e-mail.
    std::getline(pipe, line);
    // Must not wait for the lock: if the writer held it, it would wait for this thread to read
    // from the pipe, and neither would go on.
    std::unique_lock lock(backend->Lock(), std::try_to_lock);
    EXPECT_TRUE(lock.owns_lock()) << "no other player can use the backend meanwhile";
    // Released before the rest is read, in case the request needs the lock to finish.
    if (lock) lock.unlock();
    // Empties the pipe until the writer closes it. Without this, the writer would stay blocked and
    // `join` would never return.
    while (std::getline(pipe, line)) {
    }
    request.join();
}

TEST_F(PrivacyTest, TheHelpDeskAndTheTermsExistInAllLanguages)
{
    std::set<std::string> pages;
    for (const std::string_view language : LanguageNames) {
        const HttpReply terms = backend->Get("/terms/" + std::string(language), "");
        EXPECT_EQ(terms.status, 200);
        EXPECT_NE(terms.body.find(": 7)"), std::string::npos) // as in "(days: 7)"
            << "the terms don't say after how many days a player is deleted";
        // A set keeps equal texts once, so a language that gets another one's terms makes it
        // smaller than the list of languages.
        pages.insert(terms.body);
        EXPECT_EQ(backend->Get("/api/v2/help_center/" + std::string(language) + "/categories.json", "").status, 200);
    }
    EXPECT_EQ(pages.size(), LanguageNames.size()) << "two languages have the same terms";
    // Paths without a language or page, and with numbers that name no section: a negative one, and
    // one of 20 digits, which doesn't fit into 64 bits. They have to give an ordinary "not found".
    for (const char* path :
         {"/", "/terms", "/api/v2/help_center/en", "/api/v2/help_center/en/categories/0/sections.json",
          "/api/v2/help_center/en/sections/-1/articles.json",
          "/api/v2/help_center/en/sections/99999999999999999999/articles.json"})
        EXPECT_EQ(backend->Get(path, "").status, 404) << path;
}
