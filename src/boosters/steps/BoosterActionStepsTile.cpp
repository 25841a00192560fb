/*
 * Changes which tiles the players hold: it draws, discards, copies, adds, marks, reveals and locks
 * them. New tiles come from the tile bag and are then put into a `PlayerHand`, without the usual
 * animation. Steps that create, discard, mark or reveal tiles return them with a type that tells
 * the effects what to show, so the match changes first and the screen follows. Drawing and the
 * hand size choose their player by the stage's mask, the other steps work on the run's targets.
 */
#include "boosters/steps/BoosterActionSteps.h"
#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"

#include <algorithm>

namespace {

// For `PlayerHand::AddToHand`: the tiles don't fly in from the bag, since `DrawTileEffect` shows how they appear.
constexpr bool WithoutDrawAnimation = false;
constexpr int32_t NoId = -1; // the tile bag gives the tile one

// The opponent's bit wins: a mask with both hands gives the other player, and a mask with neither
// gives the card's own player. One call never serves both hands.
GamePlayer& GetPlayerOfHand(const BoosterExecutionState& state, BoosterTargetMask targetMask)
{
    return targetMask & BoosterTargetMask::OpponentHand ? state.GetOtherPlayer() : state.GetPlayer();
}

// The turns of both players count. Seen from the player whose turn it is, +1 is the opponent's
// next turn and +2 the player's own.
int CurrentTurn() { return GameFlow::Instance()->GetCurrentTurn()->m_index; }

} // namespace

std::vector<EffectTarget> BoosterActionStepDiscardTile::ExecuteStep(BoosterExecutionState& state)
{
    std::vector<EffectTarget> discarded;
    for (ActiveLetterTile* tile : state.GetTargets<ActiveLetterTile>()) {
        tile->DiscardTile(ActiveLetterTile::AnimationOptions::None); // an effect removes the tile from the screen
        discarded.push_back({EffectTargetType::DiscardedTile, Ref(*tile)});
    }
    return discarded;
}

std::vector<EffectTarget> BoosterActionStepDrawTile::ExecuteStep(BoosterExecutionState& state)
{
    return DrawTiles(action->amount, GetPlayerOfHand(state, m_targetMask));
}

std::vector<EffectTarget> BoosterActionStepDrawTile::DrawTiles(int tilesToDraw, GamePlayer& player)
{
    TileBag& bag = GameFlow::Instance()->GetTileBag();
    PlayerHand& hand = player.GetPlayerHand();
    // With a target size of 7 and 5 playable tiles, 2 are drawn. If the player has more tiles than
    // the target size, the result is negative and the loop below doesn't run. A count that was 0
    // or more from the start ignores the target size, so it can overfill the hand.
    if (tilesToDraw < 0) // fill the hand
        tilesToDraw = hand.GetCurrentTargetHandSize() - bag.GetPlayableTilesForPlayer(player.IsLocalPlayer());

    std::vector<EffectTarget> drawn;
    for (int i = 0; i < tilesToDraw; ++i) {
        ActiveLetterTile* tile = bag.InstantiateNextTile(player);
        // The bag has no more tiles. Those drawn so far stay in the hand and are returned, so the
        // list may be shorter than the count asked for.
        if (!tile) break;
        hand.AddToHand(*tile, WithoutDrawAnimation);
        if (player.IsLocalPlayer()) tile->SetTurn(!player.IsTurnFinished()); // always makes the tile draggable
        drawn.push_back({EffectTargetType::CreatedTile, Ref(*tile)});
    }
    return drawn;
}

std::vector<EffectTarget> BoosterActionIncreaseHandSize::ExecuteStep(BoosterExecutionState& state)
{
    // Replaces the size, so an amount of 9 means 9 tiles, not 9 more. No tile moves here: a later
    // draw with a negative amount fills the hand up to the new size.
    GetPlayerOfHand(state, m_targetMask).GetPlayerHand().SetCurrentTargetHandSize(action->amount);
    return {};
}

std::vector<EffectTarget> BoosterActionStepDiscardIfInHand::ExecuteStep(BoosterExecutionState& state)
{
    std::vector<EffectTarget> marked;
    for (ActiveLetterTile* tile : state.GetTargets<ActiveLetterTile>()) {
        // Marked in turn 5, a tile gets 6 as the turn in which it is removed.
        tile->GetTileModifier()->ActivateDiscardIfNotUsed(/*removeOnTurn=*/CurrentTurn() + 1, *tile);
        marked.push_back({EffectTargetType::DiscardIfInHand, Ref(*tile)});
    }
    return marked;
}

std::vector<EffectTarget> BoosterActionStepRevealOpponentTiles::ExecuteStep(BoosterExecutionState& state)
{
    const std::vector<ActiveLetterTile*> tiles = state.GetTargets<ActiveLetterTile>();
    std::vector<EffectTarget> revealed;
    for (ActiveLetterTile* tile : tiles)
        revealed.push_back({EffectTargetType::ActiveTile, Ref(*tile)});
    // Without tiles there is no leftmost or rightmost one to dereference, and the blackboard gets
    // no positions. With a single tile, both positions are the same.
    if (!tiles.empty()) {
        const auto positionOf = [](const ActiveLetterTile* tile) { return tile->GetTransform().GetPosition(); };
        const auto [left, right] =
            std::ranges::minmax_element(tiles, {}, [&](auto* tile) { return positionOf(tile).x; });
        state.blackboard[BoosterBlackboard::RevealedFrom] = positionOf(*left);
        state.blackboard[BoosterBlackboard::RevealedTo] = positionOf(*right);
    }
    return revealed;
}

std::vector<EffectTarget> BoosterActionStepCopyTile::ExecuteStep(BoosterExecutionState& state)
{
    TileBag& bag = GameFlow::Instance()->GetTileBag();
    GamePlayer& player = state.GetPlayer();
    constexpr int64_t NoOwner = 0;
    std::vector<EffectTarget> copies;
    for (const ActiveLetterTile* original : state.GetTargets<ActiveLetterTile>()) {
        // The copy takes the letter and the present score, including changes by earlier boosters.
        // It doesn't take the id or the owner: a second tile with the same id couldn't be told
        // from the original.
        const auto record = std::make_shared<Tile>(original->GetTile()->m_letter, original->GetScore(), NoId, NoOwner);
        ActiveLetterTile& tile = bag.InstantiateNewTile(player, record);
        player.GetPlayerHand().AddToHand(tile, WithoutDrawAnimation);
        if (state.m_executedByLocalPlayer) tile.SetTurn(true); // lets the player drag the tile
        copies.push_back({EffectTargetType::CreatedTile, Ref(tile)});
    }
    return copies;
}

std::vector<EffectTarget> BoosterActionStepAddToHand::ExecuteStep(BoosterExecutionState& state)
{
    const GameFlow& match = *GameFlow::Instance();
    TileBag& bag = match.GetTileBag();
    // Targets come in two kinds: tiles that exist as objects, and mere records. For a record, the
    // bag is searched by id first, so that a tile which exists already is moved rather than made
    // twice. Other kinds of targets give null and are skipped.
    const auto findOrMake = [&](const BoosterTargetObject& target) -> ActiveLetterTile* {
        if (const auto* tile = std::get_if<Ref<ActiveLetterTile>>(&target)) return tile->Get();
        const auto* record = std::get_if<std::shared_ptr<Tile>>(&target);
        if (!record || !*record) return nullptr;
        if (ActiveLetterTile* tile = bag.GetActiveTileWithId((*record)->m_id)) return tile;
        bag.UpdateTileBagIdIfNeeded((*record)->m_id); // so that no other tile gets this id
        GamePlayer* owner = match.GetGamePlayerWithId((*record)->m_owner);
        // If no player has the owner's id, the tile goes to the card's player.
        return &bag.InstantiateNewTile(owner ? *owner : state.GetPlayer(), *record);
    };

    std::vector<EffectTarget> added;
    for (const BoosterTargetObject& target : state.targetList) {
        ActiveLetterTile* tile = findOrMake(target);
        if (!tile) continue;
        // The tile may lie in a hand or on the board already.
        tile->RemoveFromHand();
        // Otherwise the square would still count the tile as its own after it has gone to a hand.
        if (tile->IsOnBoard()) tile->GetBoardSquare()->SetContainedTile(nullptr);
        bag.SetTileInPlay(*tile);
        // The hand is that of the tile's owner, which needn't be the player of the card.
        tile->GetOwner().GetPlayerHand().AddToHand(*tile, WithoutDrawAnimation);
        if (state.m_executedByLocalPlayer) tile->SetTurn(true); // lets the player drag the tile
        added.push_back({EffectTargetType::CreatedTile, Ref(*tile)});
    }
    return added;
}

std::vector<EffectTarget> BoosterActionStepLockTile::ExecuteStep(BoosterExecutionState& state)
{
    for (ActiveLetterTile* tile : state.GetTargets<ActiveLetterTile>())
        tile->BlockUntil(CurrentTurn() + 2); // until the opponent's next turn is over
    return {};
}
