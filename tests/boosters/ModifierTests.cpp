/*
 * Checks modifiers that wait for a given turn: locks that open and tiles that are discarded. Each
 * test sets them up with a turn number, begins turns in order and looks at the tiles and cards
 * afterwards.
 */
#include "boosters/cards/BoosterCard.h"
#include "boosters/cards/BoosterCardManager.h"
#include "boosters/modifiers/LockCardModifier.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "platform/sound/Audio.h"
#include "services/boosters/Booster.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

TEST(BoosterModifiers, LocksOpenWhenTheirTurnBegins)
{
    MatchOfTest match;
    ActiveLetterTile& tile = match.Deal('A');
    constexpr int OpeningTurn = 2;
    tile.GetTileModifier()->ActivateLock(OpeningTurn);
    tile.GetTileModifier()->ActivateLock(OpeningTurn); // two locks on one tile open together
    BoosterCard& card = BoosterCardManager::Of(match.player).CreateBooster(std::make_shared<Booster>());
    // For a card, locking and timing are separate steps: this locks it, and the modifier added
    // next opens it at its turn. A tile's `ActivateLock` does both.
    card.LockBooster(true);
    card.GetObject().AddComponent<LockCardModifier>().SetupTurnModifier(OpeningTurn, card);

    match.BeginTurn(1);
    EXPECT_TRUE(tile.IsBlocked() && card.IsLocked());
    match.BeginTurn(OpeningTurn);
    EXPECT_FALSE(tile.IsBlocked() || card.IsLocked());
    EXPECT_EQ(Audio::CountPosted("UNLOCK_TILE"), 2); // once for each lock
    EXPECT_EQ(Audio::CountPosted("UNLOCK_BOOSTER_CARD"), 1);
    // The modifier has to remove itself once it has opened the card.
    EXPECT_FALSE(card.GetComponent<LockCardModifier>());
}

TEST(BoosterModifiers, MarkedTilesAreDiscardedUnlessPlayedInTime)
{
    MatchOfTest match;
    const Ref<ActiveLetterTile> played = match.LayLocked(1, 1, 'A'), inHand = match.Deal('B'),
                                discardedBefore = match.Deal('C');
    constexpr int DiscardingTurn = 1;
    for (const auto& tile : {played, inHand, discardedBefore})
        tile->GetTileModifier()->ActivateDiscardIfNotUsed(DiscardingTurn, *tile);
    // Its mark is still set for turn 1, which must cope with a tile that has already been
    // discarded.
    discardedBefore->DiscardTile(ActiveLetterTile::AnimationOptions::Destroy);
    match.BeginTurn(DiscardingTurn);
    // Lets the discarding finish, since the references become empty when the tiles are destroyed.
    match.world.Run(3);
    EXPECT_TRUE(played && played->IsLockedOnBoard()) << "a played tile was discarded";
    EXPECT_FALSE(inHand) << "a tile that wasn't played is still there";
    EXPECT_EQ(match.hand.GetNumberOfTilesInHand(), 0);
}
