#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "peers/LocalPeers.h"
#include "peers/backend/Database.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Screen.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/Touch.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"
#include "tests/connector/ConnectorClient.h"

#include <gtest/gtest.h>

#include <algorithm>

using ZelCenterTool::TermsWrapper;
using ZelCenterTool::ZelCenter;

namespace {

constexpr const char* PrivateType = "private_client_read_write_type"; // the backend's name for the private document
constexpr bool ClearCache = true, KeepCache = false;                  // for `UserMethods::LogOut`

// A game on a phone, and its backend, whose answers can be broken. A phone that is made from an `earlier` one has the
// same backend and, with the same id, the same files: it is the restarted game.
struct Phone : Object {
    explicit Phone(const std::string& id = "phone", const Phone* earlier = nullptr)
        : world({.dataFolder = earlier && earlier->id == id ? earlier->world.DataFolder() : ""}), id(id)
    {
        if (earlier) LocalPeers::Join(earlier->backend);
        backend = LocalPeers::Current().GetBackend();
        wire = std::make_shared<Wire>(backend);
        RecordingDevice::Current().id = id;
        SceneObject::Instantiate("menu_cameras");
        SceneObject::Instantiate("game_system");
        Methods::QueueExecutor()->Executor = wire;
        UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { ++logins; });
    }
    // Runs until the player is logged in, but no longer than 20 seconds.
    bool LogsIn()
    {
        return world.RunUntil([&, before = logins] { return logins > before; }, 20);
    }
    // From now on, requests to these URIs, separated by spaces, fail, as if a gateway couldn't reach the backend.
    void Break(const std::string& uris)
    {
        wire->tamper = [this, uris](Wire::Answer& answer) {
            if (uris.find(wire->sent.back()) != uris.npos) answer.status = 502;
        };
    }
    int CountSent(std::string_view uri) const { return static_cast<int>(std::ranges::count(wire->sent, uri)); }
    // Creates a player in the backend who is known by this device. The first player's id is 1.
    int64_t Register(const TWUserState& state = {})
    {
        const int64_t userId = backend->GetPlayers().Create(id);
        backend->GetPlayers().WriteDocument(userId, PrivateType, WriteJson(state));
        return userId;
    }
    TWUserState ReadDocument(int64_t userId)
    {
        return ReadJson<TWUserState>(backend->GetPlayers().ReadDocument(userId, PrivateType).value_or("{}")).value();
    }

    World world;
    const std::string id;
    std::shared_ptr<Backend> backend;
    std::shared_ptr<Wire> wire;
    int logins = 0;
};

void TapTermsLink() { Touch::Tap(0, -115); }
void TapAcceptTerms() { Touch::Tap(0, -240); }

} // namespace

TEST(Login, ANewPlayerAcceptsTheTermsFirst)
{
    Phone phone;
    phone.world.Run(1);
    ASSERT_TRUE(ZelCenter::IsOpen());
    Screen::Save("terms");
    EXPECT_EQ(phone.backend->GetPlayers().FindByDevice("phone"), 0)
        << "the player was registered before they had accepted the terms";
    TapTermsLink();
    phone.world.Run(1);
    EXPECT_EQ(RecordingDevice::Current().openedAddresses.size(), 1u);
    EXPECT_TRUE(ZelCenter::IsOpen());

    TapAcceptTerms();
    ASSERT_TRUE(phone.LogsIn());
    phone.world.Run(1);
    EXPECT_EQ(phone.logins, 1);
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_TRUE(TermsWrapper::HasBeenAccepted());
    const int64_t userId = UserMethods::Player()->userId;
    EXPECT_EQ(UserMethods::PlayerState().Owner, userId);
    EXPECT_EQ(phone.ReadDocument(userId).Version, 1);

    // The next start needs no more than the stored player.
    Phone restarted("phone", &phone);
    ASSERT_TRUE(restarted.LogsIn());
    EXPECT_EQ(UserMethods::Player()->userId, userId);
    EXPECT_EQ(restarted.wire->sent.front(), "user/login");
}

// The backend has lost its data when the terms are shown, and has it back when they are accepted.
TEST(Login, ADeviceThatTheBackendKnowsByNowIsNotRegisteredAgain)
{
    Phone phone;
    phone.world.Run(1);
    ASSERT_TRUE(ZelCenter::IsOpen());
    const int64_t userId = phone.Register({.Version = 30, .Owner = 1, .GamesWon = 12});
    TapAcceptTerms();
    ASSERT_TRUE(phone.LogsIn());
    EXPECT_EQ(UserMethods::Player()->userId, userId);
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_EQ(phone.CountSent("user/autoRegister"), 0);

    // The backend loses the player again. They have to accept the terms again before they get a second account.
    for (const char* table : {"players", "devices", "sessions"})
        phone.backend->GetPlayers().GetDatabase().Run("DELETE FROM " + std::string(table));
    UserMethods::LogOut(KeepCache);
    KestrinHost::Instance()->ReInit();
    phone.world.Run(1);
    EXPECT_TRUE(ZelCenter::IsOpen()) << "the terms of a second new account weren't shown";
    EXPECT_EQ(phone.CountSent("user/autoRegister"), 0);
}

// The backend has lost its data, and registers the player anew. Before it answers, its old data is restored.
TEST(Login, ALostRegistrationDoesNotReplaceTheAccountOfTheDevice)
{
    Phone phone;
    phone.world.Run(1);
    phone.wire->tamper = [&, isLost = false](Wire::Answer& answer) mutable {
        if (phone.wire->sent.back() != "user/autoRegister" || std::exchange(isLost, true)) return; // fails only once
        answer.failed = true;
        for (const char* table : {"players", "devices", "sessions", "documents"})
            phone.backend->GetPlayers().GetDatabase().Run("DELETE FROM " + std::string(table));
        phone.Register({.Version = 30, .Owner = 1, .GamesWon = 12});
    };
    TapAcceptTerms();
    ASSERT_TRUE(phone.LogsIn());
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_FALSE(ZelCenter::IsOpen());
}

TEST(Login, ANewLoginReplacesAnUnfinishedOne)
{
    Phone phone;
    phone.Register();
    phone.Break("userstate/readUserState2");
    phone.world.Run(2);
    EXPECT_TRUE(UserMethods::LoggedIn());
    EXPECT_EQ(phone.logins, 0) << "the login was reported before the player's documents were read";
    UserMethods::LogOut(KeepCache);
    KestrinHost::Instance()->ReInit();
    phone.wire->tamper = nullptr;
    phone.world.Run(10);
    EXPECT_EQ(phone.logins, 1);
}

TEST(Login, ARefusedPlayerIsFoundByTheDevicesId)
{
    Phone phone;
    const int64_t userId = phone.Register();
    auto stranger = std::make_shared<TarnwickUser>();
    stranger->userId = 4711; // the backend has no such player
    UserMethods::PersistPlayer(stranger);
    ASSERT_TRUE(phone.LogsIn());
    EXPECT_EQ(UserMethods::Player()->userId, userId);
    EXPECT_EQ(phone.CountSent("user/login"), 2);
    EXPECT_EQ(phone.CountSent("user/device"), 1);
}

TEST(Login, AccountAndProgressSurviveABrokenBackend)
{
    Phone phone;
    const int64_t userId = phone.Register({.Version = 30, .Owner = 1, .GamesWon = 12});
    for (const char* broken : {"user/device", "user/login", "userstate/readUserState2"}) {
        phone.Break(broken);
        phone.world.Run(11); // two retries, each after 5 seconds
        EXPECT_GE(phone.CountSent(broken), 2) << broken;
        EXPECT_EQ(phone.logins, 0) << broken;
    }
    phone.wire->tamper = nullptr;
    ASSERT_TRUE(phone.LogsIn());
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_EQ(UserMethods::Player()->userId, userId);
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_EQ(phone.ReadDocument(userId).Version, 30);

    // The player can use the device's own documents until the backend can answer.
    Phone restarted("phone", &phone);
    restarted.Break("userstate/readUserState2");
    ASSERT_TRUE(restarted.LogsIn());
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);

    // Nothing that is saved meanwhile replaces what another device has achieved.
    const TWUserState others{.Version = 40, .Owner = userId, .GamesWon = 20};
    restarted.backend->GetPlayers().WriteDocument(userId, PrivateType, WriteJson(others));
    UserMethods::UpdatePlayerState();
    restarted.world.Run(3);
    EXPECT_EQ(restarted.ReadDocument(userId).GamesWon, 20);
    restarted.wire->tamper = nullptr;
    restarted.world.Run(8); // until the next retry has brought the backend's copy
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 20);
    EXPECT_EQ(restarted.logins, 1);
    UserMethods::UpdatePlayerState();
    restarted.world.Run(1);
    EXPECT_EQ(restarted.ReadDocument(userId).Version, 41); // one more than the other device's
}

TEST(Login, SettingsProductsAndWalletsAreRequestedUntilTheyCome)
{
    Phone phone;
    phone.Register();
    phone.Break("game/common/settings commerce/readDetails commerce/getBalance");
    ASSERT_TRUE(phone.LogsIn());
    phone.world.Run(3);
    EXPECT_FALSE(CommerceMethods::CommerceDetailsReceived() || CommerceMethods::CoinWalletAvailable());
    phone.wire->tamper = nullptr;
    phone.world.Run(6); // until the next try, 5 seconds after the last one

    EXPECT_TRUE(CommerceMethods::commerceDetailsRecieved()); // in this run of the game
    EXPECT_TRUE(CommerceMethods::CoinWalletAvailable() && CommerceMethods::GemsWalletAvailable());
    EXPECT_TRUE(CommonMethods::GetSettings());
}

TEST(Login, AnAnswerWithoutAUserIsNoLogin)
{
    Phone phone;
    phone.wire->tamper = [&](Wire::Answer& answer) { phone.wire->ReplaceAnswer(answer, 200, "null"); };
    phone.world.Run(1);
    UserMethods::LoginWithUsername("Anna", "secret", /*receiver=*/nullptr);
    phone.world.Run(7);
    EXPECT_FALSE(UserMethods::LoggedIn());
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_GE(phone.CountSent("user/device"), 2) << "the login wasn't tried again";
}

TEST(Login, TheNewerDocumentOfTheSamePlayerWins)
{
    struct Case {
        int64_t owner; // of the device's copy; the player's id is 1, and -1 stands for nobody
        int32_t version;
        int32_t serverVersion;
        bool keepsLocal;
    };
    const Case cases[] = {{1, 7, 5, true}, {1, 7, 7, false}, {1, 7, 8, false}, {-1, 7, 5, false}, {2, 7, 5, false}};
    for (const Case& given : cases) {
        SCOPED_TRACE(testing::Message() << given.owner << " " << given.version << " " << given.serverVersion);
        Phone phone;
        phone.Register({.Version = given.serverVersion, .Owner = 1, .GamesWon = 1});
        UserMethods::PlayerState() = {.Version = given.version, .Owner = given.owner, .GamesWon = 2};
        ASSERT_TRUE(phone.LogsIn());
        phone.world.Run(1);
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, given.keepsLocal ? 2 : 1);
        EXPECT_EQ(phone.ReadDocument(1).GamesWon, given.keepsLocal ? 2 : 1);
        EXPECT_EQ(UserMethods::PlayerState().Version, given.keepsLocal ? given.version : given.serverVersion);
    }
}

TEST(Login, DocumentsThatTheBackendHasLostAreRestoredFromTheDevice)
{
    for (const char* document : {"", "null", "{}", R"({"GamesWon":)", "[1]", R"({"GamesWon":"many"})"}) {
        SCOPED_TRACE(document);
        Phone phone;
        const int64_t userId = phone.Register();
        phone.backend->GetPlayers().WriteDocument(userId, PrivateType, document);
        UserMethods::PlayerState() = {.Version = 7, .Owner = userId, .GamesWon = 12};
        UserMethods::PublicPlayerState() = {.Version = 3, .Owner = userId, .trophies = 250};
        ASSERT_TRUE(phone.LogsIn());
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
        EXPECT_EQ(UserMethods::PublicPlayerState().trophies, 250);
        UserMethods::UpdatePlayerState();
        phone.world.Run(1);
        EXPECT_EQ(phone.ReadDocument(userId).GamesWon, 12);
    }
}

TEST(Login, ADamagedDocumentDoesNotPreventALoginOnANewDevice)
{
    for (const char* type : {PrivateType, "public_client_read_write_type"}) {
        SCOPED_TRACE(type);
        Phone phone;
        const int64_t userId = phone.Register({.Version = 30, .Owner = 1, .GamesWon = 12});
        phone.backend->GetPlayers().WriteDocument(userId, type, R"({"GamesWon":)");
        ASSERT_TRUE(phone.LogsIn());
        UserMethods::PlayerState().GamesWon = 13;
        UserMethods::UpdatePlayerState();
        UserMethods::UpdatePublicPlayerState();
        phone.world.Run(1);
        EXPECT_EQ(phone.ReadDocument(userId).GamesWon, 13);
        EXPECT_EQ(UserMethods::PublicPlayerState().Owner, userId);
    }
}

TEST(Login, ADocumentOfALaterVersionOfTheGameAsksForAnUpgrade)
{
    // This version can read the first document, but not the second, where `GamesWon` has another type.
    for (const char* written : {R"({"HighestUserStateVersionPlayedWith":2,"Version":3,"Owner":1})",
                                R"({"HighestUserStateVersionPlayedWith":2,"GamesWon":{"de":12}})"}) {
        SCOPED_TRACE(written);
        Phone phone;
        const int64_t userId = phone.Register();
        phone.backend->GetPlayers().WriteDocument(userId, PrivateType, written);
        int upgrades = 0;
        UserMethods::OnPlayerStateForceUpgrade().Add(&phone, [&] { ++upgrades; });
        phone.world.Run(3);
        EXPECT_EQ(upgrades, 1);
        EXPECT_EQ(phone.logins, 0);
        EXPECT_TRUE(Methods::QueueExecutor()->Stop);
        EXPECT_EQ(phone.backend->GetPlayers().ReadDocument(userId, PrivateType), written);
    }
}

// The settings tell which layout of the document this version knows. A new device has no settings yet, and must wait
// for them before it asks for an upgrade.
TEST(Login, ANewDeviceWaitsForTheSettingsThatNameTheLayout)
{
    Phone phone;
    phone.backend->Answer<RequestSettings>([&](const RequestSettings&, BackendCall& call) {
        Settings settings;
        settings.timestamp = call.now;
        settings.properties.emplace().push_back(
            {"GameConfig1", R"({"versionsUpdatingPlayerState":[{"versionNumber":"1.0.0","userStateVersion":2}]})"});
        return settings;
    });
    const int64_t userId = phone.Register();
    phone.backend->GetPlayers().WriteDocument(userId, PrivateType,
                                              R"({"HighestUserStateVersionPlayedWith":2,"Version":3,"Owner":1})");
    UserMethods::OnPlayerStateForceUpgrade().Add(
        &phone, [] { ADD_FAILURE() << "an upgrade is asked for, though this version knows the layout"; });
    phone.Break("game/common/settings");
    phone.world.Run(2);
    phone.wire->tamper = nullptr;
    EXPECT_TRUE(phone.LogsIn());
    EXPECT_EQ(UserMethods::PlayerState().Version, 3);
}

TEST(Login, AccountsMoveToAnotherDeviceByPasswordAndByCode)
{
    Phone phone;
    const int64_t userId = phone.Register({.Version = 1, .Owner = 1, .GamesWon = 12});
    ASSERT_TRUE(phone.LogsIn());
    std::string received;
    // Notes the player's name or, if the backend refuses, its reason.
    const auto receive = [&](const auto& user, const auto& error) {
        const auto* refusal = dynamic_cast<const ServerError*>(error.get());
        received = user ? user->username.value_or("") : refusal ? refusal->ServerMessage : "";
    };
    const auto isAnswered = [&](Phone& on) { return on.world.RunUntil([&] { return !received.empty(); }, 2); };

    auto player = std::make_shared<TarnwickUser>(*UserMethods::Player());
    player->password = Encryption::Encode("secret");
    UserMethods::UpdateUser(player, /*receiver=*/nullptr);
    // Only the backend gives names such as "auto2".
    const std::pair<const char*, const char*> names[] = {{"auto2", "user already exists"}, {"Anna", "Anna"}};
    for (const auto& [name, expected] : names) {
        received.clear();
        player->userNameForTag = name;
        UserMethods::UpdateUsername(player, receive);
        ASSERT_TRUE(isAnswered(phone));
        EXPECT_EQ(received, expected);
    }
    EXPECT_EQ(UserMethods::Player()->GetTag(), "#0001");
    std::string code;
    UserMethods::RequestLinkDeviceCode([&](const auto& reply, const auto&) { code = reply->token.value_or(""); });
    ASSERT_TRUE(phone.world.RunUntil([&] { return !code.empty(); }, 2));

    Phone tablet("tablet", &phone);
    const int64_t tabletsId = tablet.Register({.Version = 5, .Owner = 2});
    ASSERT_TRUE(tablet.LogsIn());
    const auto logIn = [&](const std::string& password) {
        received.clear();
        UserMethods::LoginWithUsername("Anna", password, receive);
        return isAnswered(tablet) ? received : "nothing";
    };
    EXPECT_EQ(logIn("guess"), "wrong password");
    EXPECT_EQ(UserMethods::Player()->userId, tabletsId) << "a failed login has replaced the player";
    EXPECT_EQ(logIn("secret"), "Anna");
    ASSERT_TRUE(tablet.LogsIn());
    EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    EXPECT_EQ(tablet.ReadDocument(tabletsId).Owner, tabletsId) << "the tablet's first account has lost its document";

    Phone third("third", &phone);
    third.Register();
    ASSERT_TRUE(third.LogsIn());
    for (const char* expected : {"Anna", "invalid account token"}) { // a code can be used only once
        received.clear();
        UserMethods::LoginWithCode(code, receive);
        ASSERT_TRUE(isAnswered(third));
        EXPECT_EQ(received, expected);
    }
    Phone restarted("third", &third); // the device is linked even if the game is closed at once
    ASSERT_TRUE(restarted.LogsIn());
    restarted.world.Run(1);
    EXPECT_EQ(UserMethods::Player()->userId, userId);
    EXPECT_TRUE(restarted.ReadDocument(userId).HasLinkedDevice);
}

TEST(Login, LoggingOutDeletesStoredDataOnlyIfAsked)
{
    Phone phone;
    phone.Register({.Version = 1, .Owner = 1});
    ASSERT_TRUE(phone.LogsIn());
    int logouts = 0;
    UserMethods::OnLogout().Add(&phone, [&] { ++logouts; });
    UserMethods::LogOut(KeepCache);
    EXPECT_FALSE(UserMethods::LoggedIn());
    EXPECT_EQ(UserMethods::PlayerState().Owner, 1);
    UserMethods::LogOut(ClearCache);
    EXPECT_EQ(UserMethods::Player(), nullptr);
    EXPECT_EQ(UserMethods::PlayerState().Owner, -1);
    EXPECT_EQ(logouts, 2);
}
