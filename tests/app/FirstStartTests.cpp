#include "helpcentre/ZelCenter.h"
#include "home/PlayButtonDoors.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/popups/PopupManager.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "matchscreen/popups/Settings.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"
#include "platform/touch/Touch.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

bool IsIn(std::string_view scene) { return Scenes::GetCurrent() == scene; }

// From the splash, over the terms if they are to be accepted, to a home page that can be played from.
void StartUntilPlayable(World& world, bool isNew)
{
    Scenes::Load("Splash");
    world.Run(1.5);
    EXPECT_EQ(ZelCenterTool::ZelCenter::IsOpen(), isNew);
    if (isNew) Touch::Tap(0, -240);
    ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
    const auto* doors = Scenes::FindComponent<PlayButtonDoors>();
    ASSERT_TRUE(world.RunUntil([&] { return doors->IsInteractable(); }, 10));
    world.Run(3);
    EXPECT_EQ(Template::Faults(), std::vector<std::string>{});
}

} // namespace

TEST(FirstStart, LeadsIntoAMatchAgainstABotAndBackToTheMenu)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    int64_t player = 0;
    {
        World world({.dataFolder = folder});
        StartUntilPlayable(world, true);
        player = UserMethods::Player()->userId;
        EXPECT_NE(player, 0);

        Touch::Tap(0, -44);
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Board"); }, 30));
        world.Run(14);
        GameFlow& match = *GameFlow::Instance();
        EXPECT_TRUE(match.IsGameAgainstAI());
        for (const Ref<ActiveLetterTile>& tile : match.GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles())
            EXPECT_NEAR(tile->GetTransform().GetPosition().y, -461, 1) << "out of the player's reach";
        PopupManager::Instance()->ShowSettingsPopup();
        world.Run(1);
        ASSERT_NE(Scenes::FindComponent<Settings>(), nullptr);
        Touch::PressBack();
        world.Run(1);
        EXPECT_EQ(Scenes::FindComponent<Settings>(), nullptr) << "the back key closes the settings";
        match.GetGameState().SendPlayerResignedState();
        match.GameOver();
        world.Run(12);
        for (const ActiveLetterTile* tile : Scenes::FindComponents<ActiveLetterTile>())
            EXPECT_NE(tile->GetObject().GetLayer(), "_MaskedUI") << "above the result";
        Touch::Tap(0, 300);
        ASSERT_TRUE(world.RunUntil([] { return IsIn("Main"); }, 20));
        world.Run(4);
        EXPECT_TRUE(Scenes::FindComponent<PlayButtonDoors>()->IsInteractable());
    }
    World world({.dataFolder = folder});
    StartUntilPlayable(world, false);
    EXPECT_EQ(UserMethods::Player()->userId, player);
    Screen::Save("menu");
    std::filesystem::remove_all(folder);
}
