/*
 * Opens the search for an opponent and checks how it ends: with a match, a cancellation or an
 * error. The smaller tests build only the game system, cameras and search view, push the view onto
 * the navigation and let simulated time pass. The tests of bots and server errors start the whole
 * menus instead, because they depend on tournament progress or on the way back to the home page.
 * Results are read from the player's state, the active objects, the posted sounds and the log.
 */
#include "matchscreen/screens/PreGameView.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/touch/Touch.h"
#include "realtime/states/StateContext.h"
#include "services/boosters/BoosterHelper.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/UserMethods.h"
#include "tests/support/MenuOfTest.h"
#include "tests/support/Player.h"
#include "ui/navigation/NavigationManager.h"

#include <gtest/gtest.h>

namespace {

struct PreGame {
    PreGame()
    {
        SceneObject& system = SceneObject::Instantiate("game_system");
        // A local match ends in the scene Board, so the system has to outlive the change of
        // scenes.
        system.KeepAcrossScenes();
        system.Find("help_centre")->Destroy(); // otherwise the terms of use would cover the screen
        SceneObject::Instantiate("menu_cameras");
        SceneObject::Instantiate("pregame_gallery");
        // The search must include inactive objects, as the view is opened only later, by Push.
        view = Scenes::FindComponent<PreGameView>(IncludeInactive);
        UserMethods::PersistPlayer(std::make_shared<TarnwickUser>());
        world.Run(0.2);
        UserMethods::PlayerState().TutorialPlayed = true;
        // Stops a broken template from passing unnoticed, since every later check relies on the
        // objects created above.
        EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
    }
    void Push()
    {
        NavigationManager::Instance()->Push(*view->GetComponent<ViewController>());
        // Tests go on one second after the push, so times they run themselves come on top of it.
        world.Run(1);
    }

    static void TapCancel() { Touch::Tap(0, -240); }

    // Declared before the view's reference and therefore destroyed after it.
    World world;
    Ref<PreGameView> view;
};

} // namespace

TEST(PreGameView, StartsALocalMatchAfterAFewSeconds)
{
    PreGame game;
    UserMethods::PlayerState().currentEnergy = 50;
    // With fewer cards a match costs no energy.
    for (const char* card : {"b_meteor", "b_first_aid", "b_new_hand", "b_freeze_time"})
        UserMethods::AddLocallyToInventory(card);
    BoosterHelper::GetSelectedHand(BoosterSelectType::Classic)[0] = "meteor";
    game.view->SetRunLocally(true);
    Screen::DrawOffscreen();
    game.Push();
    EXPECT_NE(Scenes::FindComponent<Camera>()->GetObject().GetTag(), "MainCamera") << "the menus are still drawn";
    game.world.Run(1.5);
    Screen::Save("pregame");
    // The search has been running for 2.5 seconds here. Energy may drop only between this check
    // and the one after the board has loaded.
    EXPECT_EQ(UserMethods::PlayerState().currentEnergy, 50) << "the search itself costs energy";
    EXPECT_TRUE(game.world.RunUntil([] { return Scenes::GetCurrent() == "Board"; }, 20));
    EXPECT_EQ(Audio::CountPosted("GAME_FOUND"), 1);
    EXPECT_LT(UserMethods::PlayerState().currentEnergy, 50);
    EXPECT_EQ(Preferences::Current().Get("rankedGame", ""), "true") << "no trophies are at stake";
    EXPECT_EQ(Preferences::Current().Get("tournamentGame", ""), "false");
}

TEST(PreGameView, CanBeCancelled)
{
    PreGame game;
    int cancelled = 0;
    game.view->SetRunLocally(false);
    game.view->m_cancelledCallback = [&cancelled] { ++cancelled; };
    game.Push();
    for (const std::string& booster : BoosterHelper::GetSelectedHand(BoosterSelectType::Classic))
        EXPECT_NE(booster, "") << "the player's hand has an empty place";
    for (int tap = 0; tap < 2; ++tap) { // a double click must count once
        // The second tap comes 0.1 seconds after the first, when the view is already closing but
        // still there to be hit.
        game.TapCancel();
        game.world.Run(0.1);
    }
    EXPECT_EQ(cancelled, 1);
    game.world.Run(2);
    EXPECT_FALSE(game.view->GetObject().IsActive());
    // While the view is open, the menus' main camera is off. It has to be back once the view has
    // closed.
    EXPECT_NE(Camera::Main(), nullptr);
    EXPECT_EQ(Audio::CountPosted("CANCEL_LOOKING_FOR_OPPONENT"), 1);
}

TEST(PreGameView, CanBeOpenedAgainWhileItIsStillClosing)
{
    PreGame game;
    game.view->SetRunLocally(false);
    // The second push follows 0.1 seconds after the first cancellation. What is left of the first
    // closing must neither remove the blur of the new search nor keep its cancel button from
    // working.
    for (int search = 0; search < 2; ++search) {
        game.Push();
        EXPECT_TRUE(game.view->GetObject().Find("blur")->IsActive())
            << "search " << search << " isn't shown over a blurred picture of the menus";
        game.TapCancel();
        game.world.Run(0.1);
    }
    game.world.Run(1);
    EXPECT_FALSE(game.view->GetObject().IsActive()) << "the second search can't be cancelled";
}

TEST(PreGameView, ShowsThePlayersTileBack)
{
    PreGame game;
    constexpr int NotChosen = 0;
    // Both passes use the same view, so the second also proves that the plain back replaces the
    // birch one shown before.
    for (const auto& [id, sprite] : {std::pair(1, "tile_back_birch"), {NotChosen, "tile_back"}}) {
        UserMethods::PlayerState().TileBackId = id;
        game.Push();
        EXPECT_EQ(game.view->GetObject().Find("tile/back")->GetComponent<Sprite>()->GetSprite(), sprite);
        game.TapCancel();
        // Lets the view close completely, so that the next push sets it up anew with the other id.
        game.world.Run(2);
    }
}

TEST(PreGameView, FindsStrongBotsLateInATournament)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    menu.OpenMenusWithoutPopups();
    UserMethods::PlayerState().TournamentWins = 6; // from then on, only strong bots play
    auto& view = *Scenes::FindComponent<PreGameView>(IncludeInactive);
    view.SetGameMode(OstrelRTP::GameType::Tournament);
    view.SetRunLocally(false);
    NavigationManager::Instance()->Push(*view.GetComponent<ViewController>());
    // Without a found opponent the comparison below would say nothing about the choice of the bot,
    // so the test stops here if the sound is missing after 60 seconds.
    ASSERT_TRUE(menu.world.RunUntil([] { return Audio::CountPosted("GAME_FOUND") > 0; }, 60));
    EXPECT_EQ(AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetSelectedBoosters(),
              AIBehaviour::Load("storm_caller")->GetSelectedBoosters())
        << "the bot isn't a strong one";
}

TEST(PreGameView, ReturnsToTheMenusAfterAnErrorOfTheServer)
{
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    menu.OpenMenusWithoutPopups();
    // Pairs the title expected on the alert with what the server does once the game tries to
    // connect.
    const std::pair<const char*, std::function<void(TestConnection&)>> servers[] = {
        {"BAD CONNECTION", [](TestConnection&) {}}, // never answers
        {"SOMETHING WENT WRONG", [](TestConnection& server) {
             // The error has to arrive on a connection that counts as established. Otherwise this
             // case would resemble the first one, where connecting never succeeds.
             server.PretendConnected();
             server.Receive({OstrelRTP::MessageType::GeneralErrorTerminate, {'E'}});
         }}};
    for (const auto& [error, onConnect] : servers) {
        // Replaced in each pass, so that the connection opened by the next search behaves like the
        // server of this pass.
        OstrelRTP::StateContext::ConnectionMaker = [&](const OstrelRTP::ConnectionParameters& server) {
            const auto made = std::make_shared<TestConnection>(/*servers=*/nullptr, server);
            made->onConnect = onConnect;
            return made;
        };
        // The second pass starts from the same button, which works only if the first error has
        // really led back to the home page.
        menu.Tap("menu/pages/home/play/button");
        // The order matters: the search has to be seen first, then the alert. Each gets up to 60
        // seconds, as the silent server is noticed only after a while.
        for (const char* view : {"pregame_view", "alert"})
            ASSERT_TRUE(menu.world.RunUntil([&] { return menu.View() == view; }, 60))
                << view << " hasn't opened for the error " << error;
        // Capturing starts after the alert has opened, so messages logged before or during the
        // search can't satisfy the check for checkOnlineStatus.
        const Log::Capture log;
        menu.world.Run(1);
        EXPECT_EQ(menu.Text("alert/title"), error);
        Touch::Tap(0, -170); // closes the alert
        menu.world.Run(2);
        EXPECT_TRUE(log.Contains("checkOnlineStatus")) << "the menus no longer check which friends are online";
        // The text can be read though the view is hidden. Comparing it with the text 15 seconds
        // later reveals a timer that has kept running.
        const std::string hint = menu.Text("pregame_view/hint/text");
        menu.world.Run(15);
        EXPECT_EQ(menu.Text("pregame_view/hint/text"), hint) << "the hidden view still changes its hints";
    }
}
