/*
 * Makes the computer opponent handle its tiles as a person would: it lays them one at a time with
 * random pauses, sometimes on the wrong square, and takes trial words back. `FiddleWithTiles` and
 * `PlaceFakeWords` set how many words are tried. `TryWord` picks a found solution and passes it to
 * one of three ways of laying it, which record the laid tiles in a list so that `TryWord` can take
 * them back. The turn can end during a pause, so each tile is looked up by its id right before
 * `PlaceTile`, and the sequence stops if the lookup gives null.
 */
#include "bots/player/AIOpponentPlayer.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/objects/Random.h"
#include "services/bots/AIBehaviour.h"

#include <algorithm>

namespace {

constexpr float TileDelay = 0.375f; // seconds before and after each tile

Seconds RandomPause(float from, float to) { return Seconds(Random::Range(from, to)); }

} // namespace

bool AIOpponentPlayer::CanStillMove() const
{
    const GameFlow& match = *GameFlow::Instance();
    const Turn* turn = match.GetCurrentTurn();
    return !IsTurnFinished() && turn && turn->m_playerId == GetUserId() && match.IsTurnOpenInRoom();
}

// Null means either that the turn is over or that the tile has left the hand. Callers treat both
// alike and stop, so they need no check of the turn of their own.
ActiveLetterTile* AIOpponentPlayer::FindTileInHand(int32_t tileId)
{
    return CanStillMove() ? GetPlayerHand().FindActiveLetterTileInHand(tileId) : nullptr;
}

Sequence AIOpponentPlayer::PlaceTile(Ref<ActiveLetterTile> tile, FoundSolution::MovePair placement)
{
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    // The id is read before the first pause, so the tile object isn't needed after it.
    const int32_t id = tile->GetTile()->m_id;
    // The upper bound is exclusive: 25 of the 256 values, 231 to 255, count as a miss.
    const bool missesSquare = Random::Range(0, 256) >= 231; // one tile of ten
    if (missesSquare && m_aiBehaviour->IsFiddelingOn()) {
        std::vector<BoardSquare*> emptyNeighbours;
        // Looks at the three by three squares around the target, the target included. For a
        // placement at (0, 0) on an empty board, the bounds check leaves (0, 0), (1, 0), (0, 1)
        // and (1, 1). It must come before `GetSquare`.
        for (int y = placement.m_y - 1; y <= placement.m_y + 1; ++y)
            for (int x = placement.m_x - 1; x <= placement.m_x + 1; ++x)
                if (board.IsInBounds(x, y) && board.GetSquare(x, y).IsEmpty())
                    emptyNeighbours.push_back(&board.GetSquare(x, y));
        if (!emptyNeighbours.empty()) {
            Random::Pick(emptyNeighbours)->AddTileToSquareBroadCast(id);
            co_await RandomPause(1.4f, 1.6f);
        }
    }
    board.GetSquare(placement.m_x, placement.m_y).AddTileToSquareBroadCast(id);
    co_await Seconds(TileDelay);
}

Sequence AIOpponentPlayer::PlaceWord(const FoundSolution& move, Tiles& tiles)
{
    for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i) {
        const FoundSolution::MovePair& placement = move.GetMoveAtIndex(i);
        co_await Seconds(TileDelay);
        ActiveLetterTile* tile = FindTileInHand(placement.m_tileId);
        if (!tile) co_return;
        // Recorded before it is laid, so the caller's list also holds a tile whose placement is
        // still going on.
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, placement);
    }
}

// Lays the tiles of crossing words first, one by one, and takes each back. Then lays the whole move.
Sequence AIOpponentPlayer::PlaceAndPermuteCrossingWord(const FoundSolution& move, Tiles& tiles)
{
    std::vector<FoundSolution::MovePair> crossing, others;
    for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i)
        (move.GetMoveAtIndex(i).m_hasCrossingWord ? crossing : others).push_back(move.GetMoveAtIndex(i));

    for (const FoundSolution::MovePair& placement : crossing) {
        co_await Seconds(TileDelay);
        const Ref<ActiveLetterTile> tile(FindTileInHand(placement.m_tileId));
        if (!tile) co_return;
        co_await PlaceTile(tile, placement);
        co_await RandomPause(0.75f, 1);
        // The tile may have gone during the pauses, hence the second check. It isn't added to
        // `tiles`, because it goes back to the hand right here.
        if (tile) tile->ReturnOpponentTileToHand();
    }
    // If a move lays A, B and C, and A and C form crossing words, the order is now A, C, B.
    others.insert(others.begin(), crossing.begin(), crossing.end()); // now the whole move
    for (const FoundSolution::MovePair& placement : others) {
        co_await RandomPause(placement.m_hasCrossingWord ? 0.5f : 0.35f, 0.75f);
        ActiveLetterTile* tile = FindTileInHand(placement.m_tileId);
        if (!tile) co_return;
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, placement);
    }
}

// Lays the move with one wrong tile, which is then replaced.
Sequence AIOpponentPlayer::PlaceAndPermuteWord(const FoundSolution& move, Tiles& tiles)
{
    const int32_t count = move.GetNumTilesToUse();
    std::vector<int32_t> spareTileIds; // of the tiles in the hand that the move leaves over
    for (const auto& tile : GetPlayerHand().GetAllUnlockedTiles())
        spareTileIds.push_back(tile->m_id);
    // If the hand holds the ids 1 to 7 and the move uses 3, 5 and 7, then 1, 2, 4 and 6 are spare.
    // Nothing has been laid yet when this gives up.
    for (int32_t i = 0; i < count; ++i)
        if (std::erase(spareTileIds, move.GetMoveAtIndex(i).m_tileId) == 0) co_return; // the tile has gone

    // The index of the wrong tile, or -1. It is never the last tile, unless there is only one.
    const int32_t wrong = spareTileIds.empty() ? -1 : Random::Range(0, count - 1);
    for (int32_t i = 0; i < count; ++i) {
        const FoundSolution::MovePair& placement = move.GetMoveAtIndex(i);
        co_await Seconds(TileDelay);
        // A spare tile is needed by no other step of the move, and the right tile stays in the
        // hand for the replacement below.
        ActiveLetterTile* tile = FindTileInHand(i == wrong ? Random::Pick(spareTileIds) : placement.m_tileId);
        if (!tile) co_return;
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, placement);
    }
    co_await RandomPause(1, 2);
    if (wrong < 0) co_return;

    const FoundSolution::MovePair& placement = move.GetMoveAtIndex(wrong);
    // The loop above added one tile per step, so the index in the move is also the index in
    // `tiles`, provided that the list came in empty. This is a reference so that `ReplaceTile`
    // updates the entry, and `TryWord` later takes back the tile that really lies there.
    Ref<ActiveLetterTile>& onBoard = tiles[static_cast<size_t>(wrong)];
    // Half of the time, another tile is tried in between.
    if (const auto others = GetPlayerHand().GetAllUnlockedTiles(); Random::Range(0, 2) == 1 && !others.empty()) {
        co_await ReplaceTile(onBoard, Random::Pick(others)->m_id, placement);
        co_await RandomPause(0.35f, 0.75f);
    }
    // The random pick above may have been the right tile already.
    if (!onBoard || onBoard->GetTile()->m_id == placement.m_tileId) co_return; // it is the right one now
    co_await ReplaceTile(onBoard, placement.m_tileId, placement);
    co_await RandomPause(0.3f, 0.75f);
}

// Swaps the tile on the board for one from the hand, and stores the new one in `onBoard`. The hand
// is checked before the old tile is lifted, so that it stays if there is no replacement, and again
// after the pause, in which the turn may have ended.
Sequence AIOpponentPlayer::ReplaceTile(Ref<ActiveLetterTile>& onBoard, int32_t tileId,
                                       FoundSolution::MovePair placement)
{
    if (!FindTileInHand(tileId)) co_return;
    if (onBoard) onBoard->ReturnOpponentTileToHand();
    co_await RandomPause(1, 1.5f);
    ActiveLetterTile* tile = FindTileInHand(tileId);
    if (!tile) co_return;
    onBoard = *tile;
    co_await PlaceTile(*tile, placement);
}

// ---- trying out words ----

Sequence AIOpponentPlayer::FiddleWithTiles()
{
    int32_t low = 0, high = 3; // up to two words
    if (m_currentGamePlan) {
        high = GetPlanForTurn().maxFiddleCount;
        // Keeps the range valid if the plan's minimum is above its maximum. The maximum itself
        // isn't drawn: 1 and 4 give one to three words.
        low = std::min(high, GetPlanForTurn().minFiddleCount);
    }
    for (int32_t count = Random::Range(low, high); count > 0 && CanStillMove(); --count)
        co_await TryWord();
}

Sequence AIOpponentPlayer::PlaceFakeWords(int tryCount)
{
    // The end of the turn must also end this wait, or the sequence would hang when no solution is
    // found. The loop below then does nothing.
    co_await Until([this] { return m_foundSolution || !CanStillMove(); }); // then `TryWord` has moves to pick from
    for (; tryCount > 0 && CanStillMove(); --tryCount)
        co_await TryWord();
}

Sequence AIOpponentPlayer::TryWord()
{
    if (m_allSolution.empty()) co_return;
    const auto bestNinth = static_cast<int32_t>(m_allSolution.size() / 9);
    // Picks from the first ninth of the list: of 50 solutions, one of the indices 0 to 4. With
    // fewer than nine, the ninth is 0, and `std::max` makes it the first one. The move is copied
    // because the helpers hold a reference to it across pauses, while the member list could
    // change.
    const FoundSolution move = m_allSolution[static_cast<size_t>(Random::Range(0, std::max(bestNinth, 1)))];
    Tiles tiles;
    if (move.GetCrossingWordCount() > 0)
        co_await PlaceAndPermuteCrossingWord(move, tiles);
    else if (Random::Range(0, 2) == 0)
        co_await PlaceAndPermuteWord(move, tiles);
    else
        co_await PlaceWord(move, tiles);
    co_await RandomPause(1, 4);
    // Once the turn is over, the tiles are left as they are.
    if (!CanStillMove()) co_return;
    for (const Ref<ActiveLetterTile>& tile : tiles)
        if (tile) tile->ReturnOpponentTileToHand();
    co_await Seconds(0.75f);
}
