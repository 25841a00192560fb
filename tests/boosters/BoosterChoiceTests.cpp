#include "boosters/Booster.h"
#include "boosters/BoosterExecutor.h"
#include "boosters/ExecutableBooster.h"
#include "match/PlayerHand.h"
#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"
#include "matchscreen/tiles/ActiveLetterTile.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/touch/ClickableItem.h"
#include "services/UserMethods.h"
#include "ui/shades/Dimmer.h"

#include <gtest/gtest.h>

#include <algorithm>

// In the scene as it is played.
TEST(BoosterChoice, ThePlayerMarksTilesOnTheDarkenedMatch)
{
    World world;
    UserMethods::PlayerState().TutorialPlayed = true; // whose guide leads the player elsewhere
    Scenes::Load("practice");
    ASSERT_TRUE(world.RunUntil([] {
        const GameFlow* match = GameFlow::Instance();
        return match && match->GetCurrentTurn() && !match->GetLocalPlayer().IsTurnFinished();
    }));
    BoosterExecutor& executor = *GameFlow::Instance()->GetBoosterExecutor();
    const PlayerHand& hand = GameFlow::Instance()->GetLocalPlayer().GetPlayerHand();

    const auto tide = std::make_shared<ExecutableBooster>();
    tide->m_boosterName = "tide";
    executor.ExecuteBooster(tide, BoosterEventType::OnActivete, true, false);
    world.Run(1);
    ASSERT_TRUE(Dimmer::Instance()->IsVisible());
    ActiveLetterTile& tile = *hand.GetAtIndex(2);
    const int32_t id = tile.GetTile()->m_id;
    tile.OnClick(tile);
    const auto sprites = tile.GetObject().GetComponentsInChildren<Sprite>();
    const auto mark = std::ranges::find(sprites, "mark_cross", &Sprite::GetSprite);
    ASSERT_NE(mark, sprites.end());
    EXPECT_EQ((*mark)->GetObject().GetLayer(), tile.GetObject().GetLayer());
    world.Run(0.5);
    Screen::Save("booster_choice");

    Dimmer::Instance()->GetObject().Find("ui/done")->GetComponent<ClickableItem>()->OnClick();
    ASSERT_TRUE(world.RunUntil([&] { return !executor.IsBoosterExecuting(); }));
    EXPECT_FALSE(Dimmer::Instance()->IsVisible());
    EXPECT_EQ(hand.GetNumberOfTilesInHand(), 7);
    EXPECT_FALSE(hand.FindTileInHand(id));
    const std::vector<std::string>& seen = Camera::Main()->GetLayers();
    for (const auto& left : hand.GetAllActiveLetterTiles())
        EXPECT_TRUE(std::ranges::count(seen, left->GetObject().GetLayer())) << left->GetObject().GetLayer();
}
