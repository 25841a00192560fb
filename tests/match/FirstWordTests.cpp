#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/GhostTile.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/touch/Touch.h"

#include <gtest/gtest.h>

// Plays the first turn of the tutorial by touch: drags the letters that the guide asks for onto the ghost tiles.
TEST(FirstWord, IsLaidByTouch)
{
    World world;
    Scenes::Load("Board");
    const auto ghosts = [] { return GameFlow::Instance()->GetGameBoard().GetGhostTiles(); };
    for (int i = 0; i < 30 && (i < 5 || ghosts().empty()); ++i) // the guide first speaks, for five seconds at least
        world.Run(1);
    ASSERT_FALSE(ghosts().empty()) << "the guide asks for no word";
    world.Run(1);

    const GamePlayer& player = GameFlow::Instance()->GetLocalPlayer();
    for (const Ref<GhostTile>& ghost : ghosts()) {
        const ActiveLetterTile* tile = ghost->GetMatchingTileInHand();
        ASSERT_TRUE(tile) << ghost->GetLetter();
        const Vector3 from = tile->GetTransform().GetPosition();
        const Vector3 to = ghost->GetTransform().GetPosition();
        Touch::Press(from.x, from.y);
        world.Step();
        Touch::Move(to.x, to.y);
        world.Step();
        Touch::Release();
        world.Run(0.5);
    }
    EXPECT_TRUE(player.HasValidWord());
    Touch::Tap(279, -585); // the submit button
    world.Run(2);
    EXPECT_GT(player.GetScore(), 0);
}
