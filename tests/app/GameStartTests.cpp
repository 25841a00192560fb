/*
 * Runs the game from its splash scene into the menus and matches inside a `World`, whose time
 * passes just as far as a test runs it, and checks what the player sees and what the backend has
 * stored. The helpers bring a new or a known player to a home page that can be tapped; tests that
 * interfere with the start load "Splash" themselves. Taps go to fixed positions, so the right view
 * has to be open and settled first, hence the short runs before them. Faulty or slow answers come
 * from an executor that a test puts into `Methods::QueueExecutor()` after a first `Step(0)`.
 */
#include "app/startup/ConnectionErrorSplash.h"
#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "home/PlayButtonDoors.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/popups/PopupManager.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "matchscreen/popups/Settings.h"
#include "matchscreen/widgets/Emote.h"
#include "peers/LocalPeers.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/text/Guid.h"
#include "platform/touch/Keyboard.h"
#include "platform/touch/Touch.h"
#include "services/Methods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "tests/connector/ConnectorClient.h"
#include "tests/support/NetworkOfTest.h"
#include "ui/navigation/NavigationManager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <set>

namespace {

bool IsIn(std::string_view scene) { return Scenes::GetCurrent() == scene; }

constexpr double UntilFirstTurn = 14; // seconds from the match's scene to the first turn

// The position is right only while the terms are open, so callers wait for them first.
void AcceptTerms() { Touch::Tap(0, -240); }
void TapPlay() { Touch::Tap(0, -44); }

// Waits until the home page is there, with a button to play that can be tapped.
void WaitForHomePage(World& world)
{
    // A failed ASSERT leaves just this helper, and the calling test goes on, so later failures may
    // only be consequences. The scene is checked before the doors are looked up, because their
    // pointer is used without a check.
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    const auto* doors = Scenes::FindComponent<PlayButtonDoors>();
    ASSERT_TRUE(world.RunUntil([&] { return doors->IsInteractable(); }, 10));
    world.Run(3);
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
}

// Needs a world without a known player, as the terms have to be open 1.5 seconds after the splash
// scene was loaded.
void StartAsNewPlayer(World& world)
{
    Scenes::Load("Splash");
    world.Run(1.5);
    EXPECT_TRUE(ZelCenterTool::ZelCenter::IsOpen()) << "a new player isn't asked to accept the terms";
    AcceptTerms();
    WaitForHomePage(world);
}

// Looks for the terms after the same 1.5 seconds in which a new player gets them, so that their
// absence means something.
void StartAsKnownPlayer(World& world)
{
    Scenes::Load("Splash");
    world.Run(1.5);
    EXPECT_FALSE(ZelCenterTool::ZelCenter::IsOpen()) << "a known player is asked to accept the terms again";
    WaitForHomePage(world);
}

// Ends the match, whose result is shown after some seconds.
void Resign()
{
    // Needs a running match. Callers let 12 seconds pass before they tap the result away.
    GameFlow::Instance()->GetGameState().SendPlayerResignedState();
    GameFlow::Instance()->GameOver();
}

void CloseResult(World& world)
{
    Touch::Tap(0, 300);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(4);
    EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
}

// After the first match, players are asked for a name, and then shown the first challenge.
void ChooseName(World& world)
{
    // Checked first, since the taps below go to fixed positions and would hit something else in
    // another view.
    ASSERT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "username_popup");
    Touch::Tap(0, 60); // the text field
    world.Run(0.2);
    Keyboard::Type("Robin");
    world.Run(0.2);
    Touch::Tap(0, -100); // the button that confirms the name
    world.Run(6);
    Screen::Save("guide_first_challenge");
    Touch::Tap(300, 0); // closes the guide
    world.Run(1);
}

} // namespace

TEST(GameStart, LeadsANewPlayerIntoMatchesAgainstBotsAndBackToTheMenus)
{
    // A new folder for each run, shared by both worlds of this test: the first world ends with its
    // block, so the second one knows only what was left behind in the folder.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    int64_t player = 0;
    {
        World world({.dataFolder = folder});
        StartAsNewPlayer(world);
        player = UserMethods::Player()->userId;
        EXPECT_NE(player, 0);

        TapPlay();
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
        world.Run(UntilFirstTurn);
        GameFlow& match = *GameFlow::Instance();
        EXPECT_TRUE(match.IsGameAgainstAI());
        constexpr float HeightOfHand = -461;
        for (const Ref<ActiveLetterTile>& tile : match.GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles())
            EXPECT_NEAR(tile->GetTransform().GetPosition().y, HeightOfHand, 1)
                << "the player can't reach a tile of the hand";
        PopupManager::Instance()->ShowSettingsPopup();
        world.Run(1);
        // Without this check, the one after the back key would pass even if the settings had never
        // opened.
        ASSERT_NE(Scenes::FindComponent<Settings>(), nullptr);
        Touch::PressBack();
        world.Run(1);
        EXPECT_EQ(Scenes::FindComponent<Settings>(), nullptr) << "the back key doesn't close the settings";
        Resign();
        world.Run(12);
        for (const ActiveLetterTile* tile : Scenes::FindComponents<ActiveLetterTile>())
            EXPECT_NE(tile->GetObject().GetLayer(), "_MaskedUI") << "a tile is drawn above the result";
        CloseResult(world);
        EXPECT_EQ(Preferences::Current().Get("rankedGame", ""), "false") << "trophies are at stake in the tutorial";
        ChooseName(world);
        UserMethods::PlayerState().ResetChallenges(); // otherwise the guide leads to the reward of the first challenge

        // Both introduction matches bring as much experience as a win, even when the player resigns.
        for (const int32_t experience : {30, 60}) {
            TapPlay();
            ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
            world.Run(UntilFirstTurn);
            Resign();
            // The 12 seconds until the result is closed are split into 4 and 8, so that emotes are
            // looked for while the match is ending.
            world.Run(4);
            EXPECT_EQ(Scenes::FindComponent<Emote>(), nullptr) << "an emote is shown without a portrait beside it";
            world.Run(8);
            // The numbers are totals: the second match has to raise 30 to 60.
            EXPECT_EQ(UserMethods::Player()->GetExperience(), experience);
            CloseResult(world);
        }
    }
    World world({.dataFolder = folder});
    StartAsKnownPlayer(world);
    EXPECT_EQ(UserMethods::Player()->userId, player);
    EXPECT_EQ(UserMethods::Player()->GetExperience(), 60);
    EXPECT_EQ(UserMethods::Player()->GetLevel(), 2);
    Screen::Save("menu");
    std::filesystem::remove_all(folder);
}

// Makes a player in an intact folder, blocks the places where the game and the backend write, and
// expects the start to wait with a notice. Once the files are back, the same world has to go on
// with the same player, without another load of the splash scene.
TEST(GameStart, WaitsUntilTheDiskHasRoom)
{
    namespace fs = std::filesystem;
    const fs::path folder = fs::temp_directory_path() / NewGuid();
    const fs::path database = folder / "backend.sqlite", unfinished = folder / "kestrin/.unfinished";
    {
        World world({.dataFolder = folder});
        StartAsNewPlayer(world);
    }
    // Neither the game nor its own backend can write now, as on a full disk: a folder lies in the place of the
    // backend's database, and a file in the place of the folder in which the game begins its files.
    fs::rename(database, folder / "aside");
    fs::create_directory(database);
    // The folder has to go first, as no file can be created under its name. The temporary stream
    // closes the file at the end of its statement, before the next world starts.
    fs::remove_all(unfinished);
    std::ofstream(unfinished) << "in the way";

    World world({.dataFolder = folder});
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    world.Run(6);
    EXPECT_TRUE(IsIn("Splash"));
    // A new player would have been asked by now, so the game hasn't taken the blocked database for
    // a missing player.
    EXPECT_FALSE(ZelCenterTool::ZelCenter::IsOpen());
    // This pointer is used again after the change to "Main", so the object has to outlive the
    // splash scene.
    const SceneObject* notice = Scenes::FindWithTag("GameSystem")->Find("save_trouble/notice");
    EXPECT_TRUE(notice->IsActive());
    Screen::Save("save_trouble");

    // The blocking folder is removed before the database is moved back, because a file can't be
    // renamed onto a folder.
    fs::remove_all(database);
    fs::rename(folder / "aside", database);
    fs::remove_all(unfinished);
    fs::create_directory(unfinished);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    // A backend gives its first player the id 1, so a second registration would show up as 2.
    EXPECT_EQ(UserMethods::Player()->userId, 1) << "the player was registered anew";
    world.Run(2);
    EXPECT_FALSE(notice->IsActive());
    fs::remove_all(folder);
}

TEST(GameStart, KeepsThePlayerOfAGameThatIsTooOldAndSaysHowToUpdate)
{
    World world;
    Preferences::Current().Set("appLanguage", "de");
    Screen::SetSize({600, 1334});
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    // Loads the scene without letting time pass, so that the player and the wire below are in
    // place before the start goes on.
    world.Step(0);
    const auto known = std::make_shared<TarnwickUser>();
    known->userId = 4711;
    // Gives the game a player it already knows, so that the check of the id below shows whether
    // the refused start has dropped or replaced them.
    UserMethods::PersistPlayer(known);
    // The game's connection to the backend, on which the test changes the answers.
    const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
    // Each answer becomes this one, whatever was asked. The message matters, not just the status:
    // after a 500 with another message, as in `SucceedsThoughEachRequestFailsOnce`, the game tries
    // again.
    wire->tamper = [&](Wire::Answer& answer) { wire->ReplaceAnswer(answer, 500, R"({"message":"force upgrade"})"); };
    Methods::QueueExecutor()->Executor = wire;
    world.Run(8);
    const SceneObject* panel = Scenes::FindWithTag("GameSystem")->Find("force_upgrade/panel");
    EXPECT_TRUE(panel->IsActive());
    EXPECT_FALSE(panel->Find("get")->IsActive()) << "there is a button to the store, though no store has the game";
    // The text tells the player to get the newest source code and to start ./play again.
    EXPECT_NE(panel->Find("text")->GetComponent<TextMesh>()->GetText().find("./play"), std::string::npos);
    EXPECT_EQ(UserMethods::Player()->userId, 4711);
    Screen::Save("force_upgrade");
}

TEST(GameStart, IsRepeatedAfterHalfAnHourAway)
{
    constexpr int64_t Minute = 60'000;

    World world;
    StartAsNewPlayer(world);
    // Moves the clock without running a frame, so the game sees nothing but a jump of the time.
    // `leave` makes the same jump between losing and regaining the focus, which gives the game a
    // second way to notice it.
    const auto sleep = [](int64_t time) { Time::SetUtcNow(Time::UtcNow() + time); }; // the game keeps the focus
    const auto leave = [&](int64_t time) {
        Scenes::SetFocus(false);
        sleep(time);
        Scenes::SetFocus(true);
    };
    // The listener is added after the first start, so only repeated logins are counted.
    int logins = 0;
    Object listener;
    UserMethods::OnLogin().Add(&listener, [&](TarnwickUser&) { ++logins; });
    // The absences come to 158 minutes in all (29, 29 and four times 25), but none reaches 30 by
    // itself. The runs in between keep them apart: two sleeps of 25 minutes without a frame
    // between them would look like one of 50.
    leave(29 * Minute);
    world.Run(0.5);
    sleep(29 * Minute);
    world.Run(3);
    for (int i = 0; i < 4; ++i) { // the sleeps aren't added up
        sleep(25 * Minute);
        world.Run(1);
        // Both times are in milliseconds: one second after the jump, the game's idea of the
        // server's time may be off by half a second at most.
        EXPECT_NEAR(CommonHelper::GetCurrentServerTime(), Time::UtcNow(), 500)
            << "the game hasn't noticed that time has passed, so energy and challenges would come late";
    }
    EXPECT_TRUE(IsIn("Main"));
    EXPECT_EQ(logins, 0) << "the game has restarted after less than half an hour";
    for (const std::function<void()>& beAway :
         {std::function<void()>([&] { leave(31 * Minute); }), {[&] { sleep(31 * Minute); }}}) {
        // Opened on purpose, so that the restart has something to close.
        ZelCenterTool::ZelCenter::HelpCenter()->Open();
        beAway();
        EXPECT_TRUE(world.RunUntil([] { return IsIn("Splash"); }, 1));
        EXPECT_FALSE(ZelCenterTool::ZelCenter::IsOpen()) << "the help centre covers the splash screen";
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
        // The splash screen still covers the menus for a while after the change of scene. The back
        // key is pressed in each frame of that time, because the menus behind could take it as the
        // wish to quit.
        while (Scenes::Find("splash_in_main/splash")->IsActive()) {
            Touch::PressBack();
            world.Step();
        }
        EXPECT_FALSE(world.WantsToQuit()) << "the back key has closed the game behind the splash screen";
        world.Run(3);
        EXPECT_TRUE(UserMethods::LoggedIn());
        // Sets the count back to 0, so that the second way of being away is also checked for
        // exactly one login.
        EXPECT_EQ(std::exchange(logins, 0), 1);
    }
}

TEST(GameStart, IsRepeatedWhenTheBackendHasForgottenThePlayerButNotDuringAMatch)
{
    World world;
    StartAsNewPlayer(world);
    const int64_t player = UserMethods::Player()->userId;
    Backend& backend = *LocalPeers::Current().GetBackend();
    int logins = 0;
    Object listener;
    UserMethods::OnLogin().Add(&listener, [&](TarnwickUser&) { ++logins; });
    TapPlay();
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
    // From here on the backend no longer knows the game's session, though it still knows the
    // player and the documents.
    backend.GetPlayers().GetDatabase().Run("DELETE FROM sessions");
    // An easily recognised number, looked for in the backend's document at the end. This update
    // meets the deleted session, so it gets there only if the game sends it again after the new
    // login.
    UserMethods::PlayerState().PlayedTiles = 4711;
    UserMethods::UpdatePlayerState();
    world.Run(UntilFirstTurn);
    EXPECT_TRUE(IsIn("Board")) << "the game has left the match to log in again";
    Resign();
    world.Run(12);
    Touch::Tap(0, 300); // closes the result
    // `CloseResult` isn't used here, as it waits for "Main" and wouldn't show that the game goes
    // through the splash scene first.
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Splash"); }, 20));
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(5);
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(UserMethods::Player()->userId, player);
    const auto document = backend.GetPlayers().ReadDocument(player, "private_client_read_write_type");
    EXPECT_NE(document->find(R"("PlayedTiles":4711)"), std::string::npos)
        << "a document that was refused for the old session wasn't sent again";

    // A backend that has lost its data knows no player any more.
    for (const char* table : {"players", "devices", "sessions", "documents"})
        backend.GetPlayers().GetDatabase().Run("DELETE FROM " + std::string(table));
    UserMethods::UpdatePlayerState();
    // This time a new login can't bring the player back, so the game has to begin as for a new
    // player, with the terms.
    ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 20));
    world.Run(0.5);
    AcceptTerms();
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(5);
    // The count goes on from above: one login for the lost session and one for the new player.
    EXPECT_EQ(logins, 2);
    EXPECT_NE(UserMethods::Player()->userId, player);
    EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
}

TEST(GameStart, AsksForTheTermsEvenIfAllDataIsThereAlready)
{
    World world;
    StartAsNewPlayer(world);
    Preferences::Current().Set("HasAcceptedTerms", 0); // as the backend does when the terms must be accepted anew
    // Repeats the start in the same world, so that only the preference differs from a start that
    // is already complete.
    Scenes::Load("Splash");
    ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 5));
    world.Run(0.5);
    AcceptTerms();
    EXPECT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 10));
}

TEST(GameStart, SucceedsThoughEachRequestFailsOnce)
{
    using Fault = std::function<void(const Wire&, Wire::Answer&)>;
    // The returned function outlives this call, so it copies the status and the pointer. The
    // pointer stays valid because callers pass string literals.
    const auto says = [](int status, const char* json) -> Fault {
        return [=](const Wire& wire, Wire::Answer& answer) { wire.ReplaceAnswer(answer, status, json); };
    };
    // The faults spoil different parts of an answer: "bad gateway" changes only the status and
    // keeps the right body, "garbage" does the reverse, and "null" is valid JSON with a good
    // status but without content. The backend has already handled the request by then, so a
    // repetition reaches it a second time.
    const std::pair<const char*, Fault> faults[] = {
        {"no connection", [](const Wire&, Wire::Answer& answer) { answer.failed = true; }},
        {"bad gateway", [](const Wire&, Wire::Answer& answer) { answer.status = 502; }},
        {"garbage", [](const Wire&, Wire::Answer& answer) { answer.body = "<html>"; }},
        {"null", says(200, "null")},
        {"internal error", says(500, R"({"message":"internal error"})")},
        {"unknown error", says(500, R"({"message":"closed for maintenance"})")},
    };
    for (const auto& [name, spoil] : faults) {
        SCOPED_TRACE(name);
        World world;
        Scenes::Load("Splash");
        world.Step(0);
        const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
        std::set<std::string> failedRequests;
        wire->tamper = [&](Wire::Answer& answer) {
            // `insert` reports true only for a name that isn't in the set yet. The first
            // "userstate/readUserState2", for example, gets a spoiled answer, and its repetition
            // gets the real one.
            if (failedRequests.insert(wire->sent.back()).second) spoil(*wire, answer);
        };
        Methods::QueueExecutor()->Executor = wire;
        ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 20));
        world.Run(0.5);
        AcceptTerms();
        world.Run(0.5);
        // Also stops when the terms open again, so that this mistake is reported at once by the
        // next line instead of after 90 seconds. The long limit leaves room for the pauses between
        // tries.
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main") || ZelCenterTool::ZelCenter::IsOpen(); }, 90));
        ASSERT_TRUE(IsIn("Main")) << "the player has to accept the terms again";
        world.Run(7); // until the menus have sent their requests, too
        // Makes sure that the faults have met the whole start: with fewer names, the test would
        // pass without having tried much.
        EXPECT_GE(failedRequests.size(), 7u) << "some requests of the start weren't sent";
        EXPECT_NE(LocalPeers::Current().GetBackend()->GetPlayers().ReadDocument(1, "accepted_terms"), std::nullopt);
        constexpr int64_t SecondPlayer = 2;
        // Ids count up from 1. If the repeated registration had been taken for a new one, there
        // would be a player 2.
        EXPECT_EQ(LocalPeers::Current().GetBackend()->GetPlayers().ReadPublic(SecondPlayer), nullptr)
            << "a repeated request has registered the player twice";
        EXPECT_EQ(UserMethods::PlayerState().Owner, 1);
    }
}

// The player comes with a new device, which has no documents yet.
TEST(GameStart, OpensTheMenusOnlyWithThePlayersDocuments)
{
    World oldDevice;
    StartAsNewPlayer(oldDevice);
    UserMethods::PlayerState().GamesWon = 12;
    UserMethods::UpdatePlayerState();
    // Gives the changed document time to reach the backend, from which the new devices have to get
    // it.
    oldDevice.Run(1);
    const std::shared_ptr<Backend> backend = LocalPeers::Current().GetBackend();
    for (const bool isBroken : {false, true}) {
        SCOPED_TRACE(isBroken ? "the documents can't be read" : "the documents come slowly");
        World world;
        // Joined before the scene loads, so that the start already talks to the backend that has
        // the player's documents.
        LocalPeers::Join(backend);
        Scenes::Load("Splash");
        Screen::DrawOffscreen();
        world.Step(0);
        const auto network = std::make_shared<NetworkOfTest>();
        network->delay = 2;
        const auto wire = std::make_shared<Wire>(backend);
        wire->tamper = [&](Wire::Answer& answer) {
            // Only the request for the documents fails, so the rest of the start can't be what
            // holds the menus back.
            if (wire->sent.back() == "userstate/readUserState2") answer.status = 502;
        };
        // Two shared pointers to different classes have no common type for `?:`, so one is cast to
        // the base, to which the other converts.
        Methods::QueueExecutor()->Executor = isBroken ? std::static_pointer_cast<HttpExecutor>(wire) : network;
        if (isBroken) {
            world.Run(20); // the connection error comes after 15 seconds
            EXPECT_TRUE(IsIn("Splash")) << "the menus have opened without the player's documents";
            const auto* splash = Scenes::FindComponent<ConnectionErrorSplash>();
            EXPECT_TRUE(splash && splash->GetObject().Find("offline")->IsActive());
            // Answers now pass unchanged, so a later try succeeds and both cases end with the same
            // checks.
            wire->tamper = {};
        }
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 30));
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    }
}

TEST(GameStart, ShowsNoConnectionErrorWhileTheTermsAreOpen)
{
    World world;
    Scenes::Load("Splash");
    world.Run(40); // the error would come after 15 seconds
    // Without open terms, a hidden error would prove nothing about them.
    ASSERT_TRUE(ZelCenterTool::ZelCenter::IsOpen());
    const auto* splash = Scenes::FindComponent<ConnectionErrorSplash>();
    EXPECT_FALSE(splash->GetObject().Find("offline")->IsActive());
}

TEST(GameStart, ShowsAConnectionErrorWithAButtonThatRetriesAtOnce)
{
    World world;
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    world.Step(0);
    const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
    wire->tamper = [](Wire::Answer& answer) { answer.failed = true; };
    Methods::QueueExecutor()->Executor = wire;
    world.Run(40); // several tries have failed by then
    Screen::Save("splash_offline");
    // The connection is restored before the tap, as the try that the button starts has to succeed.
    wire->tamper = {};
    Touch::Tap(0, -500); // the alert's button
    EXPECT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 4))
        << "the button doesn't retry: without it, the next try would come after 80 seconds";
}
