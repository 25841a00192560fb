/*
 * Plays one card's effect through in the loaded scene, from its start to the tiles that the hand
 * holds afterwards. The executor is called directly, so no card is dragged; the player's part is a
 * tap on a tile and one on the done button. The effect spreads over many frames, so the world must
 * run between these steps.
 */
#include "boosters/BoosterExecutor.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/Dimmer.h"
#include "match/state/ExecutableBooster.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/touch/Touch.h"
#include "services/boosters/Booster.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>

#include <algorithm>

// Loads the whole scene, on a tall phone, where the hand lies lower.
TEST(BoosterChoice, ThePlayerMarksTilesOnTheDarkenedMatch)
{
    World world;
    Screen::SetSize({600, 1334});
    UserMethods::PlayerState().TutorialPlayed = true; // or the tutorial would interfere
    Scenes::Load("Board");
    // While the scene loads there may be no match yet, so the pointer is tested before the turn is
    // read.
    ASSERT_TRUE(world.RunUntil([] {
        const GameFlow* match = GameFlow::Instance();
        return match && match->GetCurrentTurn() && !match->GetLocalPlayer().IsTurnFinished();
    }));
    BoosterExecutor& executor = BoosterExecutor::Of(*GameFlow::Instance());
    const PlayerHand& hand = GameFlow::Instance()->GetLocalPlayer().GetPlayerHand();

    const auto tide = std::make_shared<ExecutableBooster>();
    tide->m_boosterName = "tide"; // replaces the tiles that the player marks
    executor.ExecuteBooster(tide, BoosterEventType::OnActivete, /*executedByLocalPlayer=*/true,
                            /*executedByBot=*/false);
    world.Run(1);
    ASSERT_TRUE(Dimmer::Instance()->IsVisible());
    ActiveLetterTile& tile = *hand.GetAtIndex(2);
    // Kept now, because another tile takes this one's place later and the last checks need the old
    // id.
    const int32_t id = tile.GetTile()->m_id;
    // Touches count the screen's height as 1334 units, but on this phone the camera shows more of them.
    const auto tap = [&](const SceneObject& object) {
        // If the camera showed a height of 1600, the scale would be 0.83375, and a tile at y =
        // -800 would be touched at -667.
        const float scale = 1334 / Camera::Main()->GetExtents().Height();
        const Vector3 position = object.GetTransform().GetPosition() * scale;
        Touch::Tap(position.x, position.y);
        world.Run(0.5);
    };
    tap(tile.GetObject());
    const auto sprites = tile.GetObject().GetComponentsInChildren<Sprite>();
    const auto mark = std::ranges::find(sprites, "mark_cross", &Sprite::GetSprite);
    ASSERT_NE(mark, sprites.end());
    EXPECT_EQ((*mark)->GetObject().GetLayer(), tile.GetObject().GetLayer()) << "the mark isn't lit with its tile";
    Screen::Save("booster_choice");

    tap(*Dimmer::Instance()->GetObject().Find("ui/done"));
    ASSERT_TRUE(world.RunUntil([&] { return !executor.IsBoosterExecuting(); }));
    EXPECT_FALSE(Dimmer::Instance()->IsVisible());
    // The count alone would also be right if nothing had been replaced, so the id is searched for
    // as well.
    EXPECT_EQ(hand.GetNumberOfTilesInHand(), 7);
    EXPECT_FALSE(hand.FindTileInHand(id)) << "the marked tile wasn't replaced";
    const std::vector<std::string>& visibleLayers = Camera::Main()->GetLayers();
    for (const auto& tileInHand : hand.GetAllActiveLetterTiles())
        EXPECT_TRUE(std::ranges::count(visibleLayers, tileInHand->GetObject().GetLayer()))
            << "a tile is hidden on the layer " << tileInHand->GetObject().GetLayer();
}
