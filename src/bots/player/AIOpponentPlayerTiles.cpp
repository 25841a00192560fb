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

constexpr float Beat = 0.375f; // from one movement to the next

Seconds Pause(float from, float to) { return Seconds(Random::Range(from, to)); }

} // namespace

bool AIOpponentPlayer::IsStillItsTurn() const
{
    const GameFlow& match = *GameFlow::Instance();
    const Turn* turn = match.GetCurrentTurn();
    return !IsTurnFinished() && turn && turn->m_playerId == GetUserId() && match.IsTurnOpenInRoom();
}

ActiveLetterTile* AIOpponentPlayer::FindTileToLay(int32_t tileId)
{
    return IsStillItsTurn() ? GetPlayerHand().FindActiveLetterTileInHand(tileId) : nullptr;
}

Sequence AIOpponentPlayer::PlaceTile(Ref<ActiveLetterTile> tile, FoundSolution::MovePair place)
{
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    const int32_t id = tile->GetTile()->m_id;
    const bool misses = Random::Range(0, 256) >= 231;
    if (misses && m_aiBehaviour->IsFiddelingOn()) {
        std::vector<BoardSquare*> around;
        for (int y = place.m_y - 1; y <= place.m_y + 1; ++y)
            for (int x = place.m_x - 1; x <= place.m_x + 1; ++x)
                if (board.IsInBounds(x, y) && board.GetSquare(x, y).IsEmpty()) around.push_back(&board.GetSquare(x, y));
        if (!around.empty()) {
            Random::Pick(around)->AddTileToSquareBroadCast(id);
            co_await Pause(1.4f, 1.6f);
        }
    }
    board.GetSquare(place.m_x, place.m_y).AddTileToSquareBroadCast(id);
    co_await Seconds(Beat);
}

Sequence AIOpponentPlayer::PlaceWord(const FoundSolution& move, Tiles& tiles)
{
    for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i) {
        const FoundSolution::MovePair& place = move.GetMoveAtIndex(i);
        co_await Seconds(Beat);
        ActiveLetterTile* tile = FindTileToLay(place.m_tileId);
        if (!tile) co_return;
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, place);
    }
}

Sequence AIOpponentPlayer::PlaceAndPermuteCrossingWord(const FoundSolution& move, Tiles& tiles)
{
    std::vector<FoundSolution::MovePair> crossing, places;
    for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i)
        (move.GetMoveAtIndex(i).m_hasCrossingWord ? crossing : places).push_back(move.GetMoveAtIndex(i));

    for (const FoundSolution::MovePair& place : crossing) {
        co_await Seconds(Beat);
        const Ref<ActiveLetterTile> tile(FindTileToLay(place.m_tileId));
        if (!tile) co_return;
        co_await PlaceTile(tile, place);
        co_await Pause(0.75f, 1);
        if (tile) tile->ReturnOpponentTileToHand();
    }
    places.insert(places.begin(), crossing.begin(), crossing.end());
    for (const FoundSolution::MovePair& place : places) {
        co_await Pause(place.m_hasCrossingWord ? 0.5f : 0.35f, 0.75f);
        ActiveLetterTile* tile = FindTileToLay(place.m_tileId);
        if (!tile) co_return;
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, place);
    }
}

Sequence AIOpponentPlayer::PlaceAndPermuteWord(const FoundSolution& move, Tiles& tiles)
{
    const int32_t count = move.GetNumTilesToUse();
    std::vector<int32_t> spare;
    for (const auto& tile : GetPlayerHand().GetAllUnlockedTiles())
        spare.push_back(tile->m_id);
    for (int32_t i = 0; i < count; ++i)
        if (std::erase(spare, move.GetMoveAtIndex(i).m_tileId) == 0) co_return;

    const int32_t wrong = spare.empty() ? -1 : Random::Range(0, count - 1); // never the last one of several
    for (int32_t i = 0; i < count; ++i) {
        const FoundSolution::MovePair& place = move.GetMoveAtIndex(i);
        co_await Seconds(Beat);
        ActiveLetterTile* tile = FindTileToLay(i == wrong ? Random::Pick(spare) : place.m_tileId);
        if (!tile) co_return;
        tiles.emplace_back(*tile);
        co_await PlaceTile(*tile, place);
    }
    co_await Pause(1, 2);
    if (wrong < 0) co_return;

    const FoundSolution::MovePair& place = move.GetMoveAtIndex(wrong);
    Ref<ActiveLetterTile>& onBoard = tiles[static_cast<size_t>(wrong)];
    if (const auto others = GetPlayerHand().GetAllUnlockedTiles(); Random::Range(0, 2) == 1 && !others.empty()) {
        co_await ChangeTile(onBoard, Random::Pick(others)->m_id, place);
        co_await Pause(0.35f, 0.75f);
    }
    if (!onBoard || onBoard->GetTile()->m_id == place.m_tileId) co_return;
    co_await ChangeTile(onBoard, place.m_tileId, place);
    co_await Pause(0.3f, 0.75f);
}

Sequence AIOpponentPlayer::ChangeTile(Ref<ActiveLetterTile>& onBoard, int32_t tileId, FoundSolution::MovePair place)
{
    if (!FindTileToLay(tileId)) co_return;
    if (onBoard) onBoard->ReturnOpponentTileToHand();
    co_await Pause(1, 1.5f);
    ActiveLetterTile* tile = FindTileToLay(tileId);
    if (!tile) co_return;
    onBoard = *tile;
    co_await PlaceTile(*tile, place);
}

// ---- words that it only tries ----

Sequence AIOpponentPlayer::FiddleWithTiles()
{
    int32_t low = 0, high = 3;
    if (m_currentGamePlan) {
        high = GetPlanForTurn().maxFiddleCount;
        low = std::min(high, GetPlanForTurn().minFiddleCount);
    }
    for (int32_t count = Random::Range(low, high); count > 0 && IsStillItsTurn(); --count)
        co_await TryWord();
}

Sequence AIOpponentPlayer::PlaceFakeWords(int tryCount)
{
    co_await Until([this] { return m_foundSolution || !IsStillItsTurn(); });
    for (; tryCount > 0 && IsStillItsTurn(); --tryCount)
        co_await TryWord();
}

Sequence AIOpponentPlayer::TryWord()
{
    if (m_allSolution.empty()) co_return;
    const auto good = static_cast<int32_t>(m_allSolution.size() * 10 / 90);
    const FoundSolution move = m_allSolution[static_cast<size_t>(Random::Range(0, std::max(good, 1)))];
    Tiles tiles;
    if (move.GetCrossingWordCount() > 0)
        co_await PlaceAndPermuteCrossingWord(move, tiles);
    else if (Random::Range(0, 2) == 0)
        co_await PlaceAndPermuteWord(move, tiles);
    else
        co_await PlaceWord(move, tiles);
    co_await Pause(1, 4);
    if (!IsStillItsTurn()) co_return;
    for (const Ref<ActiveLetterTile>& tile : tiles)
        if (tile) tile->ReturnOpponentTileToHand();
    co_await Seconds(0.75f);
}
