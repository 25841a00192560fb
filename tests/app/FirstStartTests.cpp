/*
 * Plays the start of the game in simulated time, from the splash over the terms to the menu, and
 * on into matches, and checks that it copes with a full disk, a long absence and a backend that
 * fails or forgets. Each World is a running game, and the helpers take it to the menu, out of a
 * result or past the choice of a name. Taps go to fixed positions on the screen, so the expected
 * view has to be there first. Several tests put a Wire between the game and its backend, whose
 * tamper function can spoil answers. This is done after the splash is loaded and before time
 * passes.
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

// From the splash, over the terms if they are to be accepted, to a home page that can be played from.
void StartUntilPlayable(World& world, bool isNew)
{
    // Works in a world that has already been running too, as the splash is simply loaded again.
    Scenes::Load("Splash");
    world.Run(1.5);
    // The terms must be open for a new player and must stay away for a known one, so a wrong flag
    // fails here.
    EXPECT_EQ(ZelCenterTool::ZelCenter::IsOpen(), isNew);
    if (isNew) Touch::Tap(0, -240);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    const auto* doors = Scenes::FindComponent<PlayButtonDoors>();
    // Being in the menu isn't enough: a tap on the play button counts once its doors can be used.
    ASSERT_TRUE(world.RunUntil([&] { return doors->IsInteractable(); }, 10));
    world.Run(3);
    // Compared with an empty list rather than asked for its size, so that a failure prints the
    // faults themselves.
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
}

void LeaveResult(World& world)
{
    // Expects the result of a match to be on the screen.
    Touch::Tap(0, 300);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(4);
    // The doors are looked up anew, since the menu has been loaded again after the match.
    EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
}

// After the first match, players are asked for a name, and then shown the first challenge.
void ChooseName(World& world)
{
    // The taps below are blind, so another view in this place has to stop them.
    ASSERT_EQ(NavigationManager::Instance()->CurrentView()->GetObject().GetName(), "username_popup");
    Touch::Tap(0, 60);
    world.Run(0.2);
    Keyboard::Type("Robin");
    world.Run(0.2);
    Touch::Tap(0, -100);
    world.Run(6);
    Screen::Save("guide_first_challenge");
    // The guide has to be out of the way, because the caller goes on with a tap on the play
    // button.
    Touch::Tap(300, 0);
    world.Run(1);
}

} // namespace

TEST(FirstStart, LeadsIntoAMatchAgainstABotAndBackToTheMenu)
{
    // A new name for each run keeps earlier data out. Both worlds below use this folder, one after
    // the other.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    int64_t player = 0;
    {
        // The block ends this world before the second one opens the same folder, which is then a
        // real restart from what was saved.
        World world({.dataFolder = folder});
        StartUntilPlayable(world, true);
        player = UserMethods::Player()->userId;
        EXPECT_NE(player, 0);

        Touch::Tap(0, -44);
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
        world.Run(14);
        GameFlow& match = *GameFlow::Instance();
        EXPECT_TRUE(match.IsGameAgainstAI());
        // A tile counts as in reach if its height is between -462 and -460.
        for (const Ref<ActiveLetterTile>& tile : match.GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles())
            EXPECT_NEAR(tile->GetTransform().GetPosition().y, -461, 1) << "out of the player's reach";
        PopupManager::Instance()->ShowSettingsPopup();
        world.Run(1);
        ASSERT_NE(Scenes::FindComponent<Settings>(), nullptr);
        Touch::PressBack();
        world.Run(1);
        EXPECT_EQ(Scenes::FindComponent<Settings>(), nullptr) << "the back key closes the settings";
        // Resigning comes before the end of the match, so that the match is over with the player
        // as the one who gave up.
        match.GetGameState().SendPlayerResignedState();
        match.GameOver();
        world.Run(12);
        for (const ActiveLetterTile* tile : Scenes::FindComponents<ActiveLetterTile>())
            EXPECT_NE(tile->GetObject().GetLayer(), "_MaskedUI") << "above the result";
        LeaveResult(world);
        EXPECT_EQ(Preferences::Current().Get("rankedGame", ""), "false") << "a tutorial costs no trophies";
        ChooseName(world);
        // Without this the taps on the play button in the loop below would miss their aim.
        UserMethods::PlayerState().ResetChallenges(); // or the guide leads to its reward

        // Both introduction matches are worth a win, even when they are given up.
        for (const int32_t experience : {30, 60}) {
            // The experience is a running total: 30 after the first of these matches, 30 + 30 = 60
            // after the second. The match before them has added nothing to it.
            Touch::Tap(0, -44);
            ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
            world.Run(14);
            GameFlow::Instance()->GetGameState().SendPlayerResignedState();
            GameFlow::Instance()->GameOver();
            // Looks for emotes 4 seconds after the end and runs another 8, which makes the same 12
            // seconds as after the first match before the result is left.
            world.Run(4);
            EXPECT_EQ(Scenes::FindComponent<Emote>(), nullptr) << "beside no portrait";
            world.Run(8);
            EXPECT_EQ(UserMethods::Player()->GetExperience(), experience);
            LeaveResult(world);
        }
    }
    World world({.dataFolder = folder});
    StartUntilPlayable(world, false);
    // The id, the experience and the level can come only from the folder, as this world has played
    // no match.
    EXPECT_EQ(UserMethods::Player()->userId, player);
    EXPECT_EQ(UserMethods::Player()->GetExperience(), 60);
    EXPECT_EQ(UserMethods::Player()->GetLevel(), 2);
    Screen::Save("menu");
    std::filesystem::remove_all(folder);
}

TEST(FirstStart, WaitsForRoomOnTheDisk)
{
    namespace fs = std::filesystem;
    const fs::path folder = fs::temp_directory_path() / NewGuid();
    const fs::path database = folder / "backend.sqlite", unfinished = folder / "kestrin/.unfinished";
    {
        // This world creates the database and the player, and is gone before its files are moved.
        World world({.dataFolder = folder});
        StartUntilPlayable(world, true);
    }
    // Neither the player's files nor the game's own backend can write.
    fs::rename(database, folder / "aside");
    // A folder under the name of the database keeps it from being opened as a file.
    fs::create_directory(database);
    // Here it is the other way round: a file stands where the game has a folder, so nothing can be
    // put into it.
    fs::remove_all(unfinished);
    std::ofstream(unfinished) << "in the way";

    World world({.dataFolder = folder});
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    world.Run(6);
    EXPECT_TRUE(IsIn("Splash"));
    // Asking for the terms would mean that the game takes the player for a new one.
    EXPECT_FALSE(ZelCenterTool::ZelCenter::IsOpen());
    // The notice is looked at again after the menu has been loaded, so it must belong to an object
    // that outlives the splash.
    const SceneObject* notice = Scenes::FindWithTag("GameSystem")->Find("save_trouble/notice");
    EXPECT_TRUE(notice->IsActive());
    Screen::Save("save_trouble");

    // The folder has to go first, because a file can't be renamed over it.
    fs::remove_all(database);
    fs::rename(folder / "aside", database);
    fs::remove_all(unfinished);
    fs::create_directory(unfinished);
    // Nobody taps or restarts: the same splash has to notice by itself that there is room again.
    // Id 1 shows that the player of the first world is back and no second one was made.
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    EXPECT_EQ(UserMethods::Player()->userId, 1);
    world.Run(2);
    EXPECT_FALSE(notice->IsActive());
    fs::remove_all(folder);
}

TEST(FirstStart, AGameThatIsTooOldKeepsItsPlayerAndTellsHowToGetTheNewOne)
{
    World world;
    Preferences::Current().Set("appLanguage", "de");
    Screen::SetSize({600, 1334});
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    // A step of no time lets the splash set itself up, while the executor can still be exchanged
    // before time passes.
    world.Step(0);
    // This player is known on the device alone. If the refusal led to a new login, the id would
    // change.
    const auto known = std::make_shared<TarnwickUser>();
    known->userId = 4711;
    UserMethods::PersistPlayer(known);
    const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
    // The wire is captured by reference, since a copy of the pointer kept inside the wire itself
    // would never let it go.
    wire->tamper = [&](Wire::Answer& answer) { wire->ReplaceAnswer(answer, 500, R"({"message":"force upgrade"})"); };
    Methods::QueueExecutor()->Executor = wire;
    world.Run(8);
    const SceneObject* panel = Scenes::FindWithTag("GameSystem")->Find("force_upgrade/panel");
    EXPECT_TRUE(panel->IsActive());
    EXPECT_FALSE(panel->Find("get")->IsActive()) << "there is no store to lead to";
    EXPECT_NE(panel->Find("text")->GetComponent<TextMesh>()->GetText().find("./play"), std::string::npos);
    EXPECT_EQ(UserMethods::Player()->userId, 4711);
    Screen::Save("force_upgrade");
}

TEST(FirstStart, BeginsAnewAfterHalfAnHourAway)
{
    // In milliseconds, like the clock that is set below.
    constexpr int64_t Minute = 60'000;

    World world;
    StartUntilPlayable(world, true);
    // Moves the clock without running the world, so the game sees the time jump at its next step.
    const auto pass = [](int64_t time) { Time::SetUtcNow(Time::UtcNow() + time); };
    const auto leave = [&](int64_t time) {
        Scenes::SetFocus(false);
        pass(time);
        Scenes::SetFocus(true);
    };
    // Unlike leaving, sleeping doesn't take the focus away, so the game gets no sign but the
    // clock.
    const auto sleep = pass;
    int logins = 0;
    Object listener;
    UserMethods::OnLogin().Add(&listener, [&](TarnwickUser&) { ++logins; });
    // Two absences of 29 minutes make 58, but they mustn't be added up, as each is below the half
    // hour.
    leave(29 * Minute);
    world.Run(0.5);
    sleep(29 * Minute);
    world.Run(3);
    // Four naps of 25 minutes put the clock 100 minutes ahead, and the server's time has to follow
    // to within half a second.
    for (int nap = 0; nap < 4; ++nap) {
        sleep(25 * Minute);
        world.Run(1);
        EXPECT_NEAR(CommonHelper::GetCurrentServerTime(), Time::UtcNow(), 500) << "energy and tasks would be late";
    }
    EXPECT_TRUE(IsIn("Main"));
    EXPECT_EQ(logins, 0);
    for (const std::function<void()>& away :
         {std::function<void()>([&] { leave(31 * Minute); }), {[&] { sleep(31 * Minute); }}}) {
        // The help centre is left open on purpose: the new start has to close it, or it would lie
        // over the splash.
        ZelCenterTool::ZelCenter::HelpCenter()->Open();
        away();
        EXPECT_TRUE(world.RunUntil([] { return IsIn("Splash"); }, 1));
        EXPECT_FALSE(ZelCenterTool::ZelCenter::IsOpen());
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
        // The back key is pressed at each step while the splash still covers the menu, where it
        // must not reach the menu and quit the game.
        while (Scenes::Find("splash_in_main/splash")->IsActive()) {
            Touch::PressBack();
            world.Step();
        }
        EXPECT_FALSE(world.WantsToQuit()) << "by the back key, behind the splash";
        world.Run(3);
        EXPECT_TRUE(UserMethods::LoggedIn());
        // Sets the counter back to 0 for the second way of being away, so exactly one login is
        // expected in each round.
        EXPECT_EQ(std::exchange(logins, 0), 1);
    }
}

TEST(FirstStart, BeginsAnewOnceTheBackendHasForgottenThePlayerButNeverOutOfAMatch)
{
    World world;
    StartUntilPlayable(world, true);
    const int64_t player = UserMethods::Player()->userId;
    Backend& backend = *LocalPeers::Current().GetBackend();
    int logins = 0;
    Object listener;
    UserMethods::OnLogin().Add(&listener, [&](TarnwickUser&) { ++logins; });
    Touch::Tap(0, -44);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
    // The player and the device stay known, and just the login is lost. That is why the same
    // player is expected further down.
    backend.GetPlayers().GetDatabase().Run("DELETE FROM sessions");
    UserMethods::PlayerState().PlayedTiles = 4711;
    // This request is the one that meets the missing session while the match is running.
    UserMethods::UpdatePlayerState();
    world.Run(14);
    EXPECT_TRUE(IsIn("Board"));
    GameFlow::Instance()->GetGameState().SendPlayerResignedState();
    GameFlow::Instance()->GameOver();
    world.Run(12);
    Touch::Tap(0, 300);
    // The way out of the result now leads over the splash instead of straight to the menu, as the
    // login was put off until the match was over.
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Splash"); }, 20));
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(5);
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(UserMethods::Player()->userId, player);
    const auto document = backend.GetPlayers().ReadDocument(player, "private_client_read_write_type");
    // The change made during the match was refused then, so finding it here shows that it was kept
    // and sent again after the login.
    EXPECT_NE(document->find(R"("PlayedTiles":4711)"), std::string::npos) << "what was refused comes later";

    // Started again without its data, it knows nobody.
    for (const char* table : {"players", "devices", "sessions", "documents"})
        backend.GetPlayers().GetDatabase().Run("DELETE FROM " + std::string(table));
    // Any request will do to make the game notice. The terms appear this time, because the account
    // made for the player is a new one.
    UserMethods::UpdatePlayerState();
    ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 20));
    world.Run(0.5);
    Touch::Tap(0, -240);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    world.Run(5);
    EXPECT_EQ(logins, 2);
    EXPECT_NE(UserMethods::Player()->userId, player);
    EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
}

TEST(FirstStart, ASplashThatKnowsEverythingStillAsksForTheTerms)
{
    World world;
    StartUntilPlayable(world, true);
    Preferences::Current().Set("HasAcceptedTerms", 0); // the backend has taken them back
    // The same world loads the splash again with its player still logged in, so the terms are all
    // that is left to wait for.
    Scenes::Load("Splash");
    ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 5));
    world.Run(0.5);
    Touch::Tap(0, -240);
    EXPECT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 10));
}

TEST(FirstStart, SurvivesABackendThatFailsOnceAtEachAnswer)
{
    using Fault = std::function<void(const Wire&, Wire::Answer&)>;
    // Makes a fault that replaces the status and the body. The text is captured as a pointer, so
    // it has to be a literal.
    const auto says = [](int status, const char* json) -> Fault {
        return [=](const Wire& wire, Wire::Answer& answer) { wire.ReplaceAnswer(answer, status, json); };
    };
    const std::pair<const char*, Fault> faults[] = {
        {"unplugged", [](const Wire&, Wire::Answer& answer) { answer.failed = true; }},
        {"bad gateway", [](const Wire&, Wire::Answer& answer) { answer.status = 502; }},
        {"garbage", [](const Wire&, Wire::Answer& answer) { answer.body = "<html>"; }},
        {"nothing", says(200, "null")},
        {"internal error", says(500, R"({"message":"internal error"})")},
        {"unheard of", says(500, R"({"message":"closed for maintenance"})")},
    };
    for (const auto& [name, spoil] : faults) {
        SCOPED_TRACE(name);
        World world;
        Scenes::Load("Splash");
        world.Step(0);
        const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
        std::set<std::string> spoilt;
        wire->tamper = [&](Wire::Answer& answer) {
            // Inserting succeeds the first time a request's name turns up, so its first answer is
            // spoilt and the answer to its repetition passes. With "bad gateway",
            // userstate/readUserState2 gets 502 once and then its real answer.
            if (spoilt.insert(wire->sent.back()).second) spoil(*wire, answer);
        };
        Methods::QueueExecutor()->Executor = wire;
        ASSERT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 20));
        world.Run(0.5);
        Touch::Tap(0, -240);
        world.Run(0.5);
        // Waits for either outcome, so that being asked for the terms again fails at once in the
        // next line and not after 90 seconds.
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main") || ZelCenterTool::ZelCenter::IsOpen(); }, 90));
        ASSERT_TRUE(IsIn("Main")) << "the terms are accepted once";
        world.Run(7);
        // Makes sure that the fault has really struck, at seven different requests or more.
        EXPECT_GE(spoilt.size(), 7u);
        EXPECT_NE(LocalPeers::Current().GetBackend()->GetPlayers().ReadDocument(1, "accepted_terms"), std::nullopt);
        // A request for an account is repeated after its spoilt answer, and the repetition must
        // not create a second player.
        EXPECT_EQ(LocalPeers::Current().GetBackend()->GetPlayers().ReadPublic(2), nullptr) << "one player, one account";
        EXPECT_EQ(UserMethods::PlayerState().Owner, 1);
    }
}

// On a new device, where the player has nothing yet.
TEST(FirstStart, TheMenusWaitForThePlayersDocuments)
{
    World old;
    StartUntilPlayable(old, true);
    UserMethods::PlayerState().GamesWon = 12;
    UserMethods::UpdatePlayerState();
    // The document has to reach the backend before the new device asks for it.
    old.Run(1);
    const std::shared_ptr<Backend> backend = LocalPeers::Current().GetBackend();
    for (const bool isBroken : {false, true}) {
        SCOPED_TRACE(isBroken ? "broken" : "slow");
        World world;
        // The new world starts with a backend of its own, so it has to join the old one before the
        // splash sends anything.
        LocalPeers::Join(backend);
        Scenes::Load("Splash");
        Screen::DrawOffscreen();
        world.Step(0);
        const auto network = std::make_shared<NetworkOfTest>();
        // In the slow round answers are late but sound, and the menu must not open before the
        // documents are there.
        network->delay = 2;
        const auto wire = std::make_shared<Wire>(backend);
        wire->tamper = [&](Wire::Answer& answer) {
            // Other requests are answered as usual, so the login works and the player's document
            // alone is missing.
            if (wire->sent.back() == "userstate/readUserState2") answer.status = 502;
        };
        // The cast gives both branches a common type, as neither pointer converts to the other.
        Methods::QueueExecutor()->Executor = isBroken ? std::static_pointer_cast<HttpExecutor>(wire) : network;
        if (isBroken) {
            world.Run(20);
            EXPECT_TRUE(IsIn("Splash")) << "the menus of nobody";
            const auto* splash = Scenes::FindComponent<ConnectionErrorSplash>();
            EXPECT_TRUE(splash && splash->GetObject().Find("offline")->IsActive());
            // From here on answers pass unchanged, and the splash has to find its way to the menu
            // without a tap.
            wire->tamper = {};
        }
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 30));
        EXPECT_EQ(UserMethods::PlayerState().GamesWon, 12);
    }
}

TEST(FirstStart, LetsTheTermsBeReadInPeace)
{
    World world;
    Scenes::Load("Splash");
    // Long enough for the offline notice to appear if the splash were waiting for an answer. It is
    // waiting for the player instead.
    world.Run(40);
    ASSERT_TRUE(ZelCenterTool::ZelCenter::IsOpen());
    const auto* splash = Scenes::FindComponent<ConnectionErrorSplash>();
    EXPECT_FALSE(splash->GetObject().Find("offline")->IsActive()) << "nobody was asked for anything";
}

TEST(FirstStart, TellsWhenNobodyAnswersAndTriesAgainAtOnce)
{
    World world;
    Scenes::Load("Splash");
    Screen::DrawOffscreen();
    world.Step(0);
    const auto wire = std::make_shared<Wire>(LocalPeers::Current().GetBackend());
    wire->tamper = [](Wire::Answer& answer) { answer.failed = true; };
    Methods::QueueExecutor()->Executor = wire;
    // After 40 seconds of failures the pauses between the tries have grown long.
    world.Run(40);
    Screen::Save("splash_offline");
    wire->tamper = {};
    // The tap has to bring the next try forward. With 4 seconds allowed and 80 to wait, the terms
    // can't open in time by the regular try.
    Touch::Tap(0, -500);
    EXPECT_TRUE(world.RunUntil([] { return ZelCenterTool::ZelCenter::IsOpen(); }, 4))
        << "the next try is in 80 seconds";
}
