/*
 * Keeps glow, hands, the opponent's device and the tutorial's ghost letters in step with the tiles
 * on the board. A square reports a changed tile to `SetSquareModified`, which raises the events,
 * then refreshes the glow and moves the ghost highlight on. The glow depends on the current
 * player's `HasValidWord`, so the word has to be checked before `ApplyHighlights` runs. Ghost
 * tiles are reachable both from their squares and from `m_ghostTiles`, and the two must change
 * together.
 */
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/GhostTile.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/log/Debug.h"
#include "platform/sound/Audio.h"
#include "realtime/room/IRoomHandler.h"
#include "words/Letters.h"

#include <algorithm>

void GameBoard::SetSquareModified(BoardSquare& square, ActiveLetterTile* tile, bool applyHighlights,
                                  bool sendOnSquareModified)
{
    if (tile) {
        OnTilePlaced(square, *tile);
        if (square.HasGhostTile()) square.GetGhostTile()->SetHighlightEnabled(false);
    } else {
        OnTileRemoved(square);
    }
    // `OnBoardChanged` has the player's word checked. The highlights show the result, so they come after it.
    if (sendOnSquareModified) OnBoardChanged();
    if (applyHighlights && GameFlow::Instance()->IsLocalPlayersTurn()) ApplyHighlights();
    // Needed after placing and removing alike: filling the current ghost square passes the
    // highlight to the next one, and emptying an earlier one takes it back.
    TryShowGhostTileDragHilight();
}

void GameBoard::ApplyHighlights()
{
    const bool isCorrect = GameFlow::Instance()->GetCurrentTurn()->GetPlayer()->HasValidWord();
    std::vector<Ref<ActiveLetterTile>> tiles = FindPlayedTiles();
    // With a locked C and A and a pending T, a valid CAT lights all three tiles, while an invalid
    // move lights just the T.
    if (isCorrect) tiles = FindSequenceTilesForPositions(tiles);
    for (const Ref<ActiveLetterTile>& tile : tiles)
        tile->SetTileHighlight(/*highlightActive=*/true, isCorrect);
    ClearHighlights(tiles); // of all tiles but these
}

void GameBoard::ClearHighlights(const std::vector<Ref<ActiveLetterTile>>& spared)
{
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (ActiveLetterTile* tile = square->GetCurrentTile(); tile && std::ranges::find(spared, tile) == spared.end())
            tile->SetTileHighlight(false);
}

void GameBoard::DisconnectTile(ActiveLetterTile& tile)
{
    tile.GetBoardSquare()->SetContainedTile(nullptr);
    // `ClearHighlights` reaches only tiles that are still on a square, so this one, already taken
    // off, has to be dimmed on its own.
    tile.SetTileHighlight(false);
    if (GameFlow::Instance()->IsLocalPlayersTurn()) ApplyHighlights();
}

int GameBoard::ReturnTilesToHand()
{
    Audio::Post("TILE_RELEASE");
    // The list is taken before the first square is emptied, so the loop doesn't depend on the
    // board that it changes. Its size is also the result, 0 if nothing is pending.
    const std::vector<Ref<BoardSquare>> squares = FindPlayedSquares();
    for (const Ref<BoardSquare>& square : squares) {
        ActiveLetterTile& tile = *square->GetCurrentTile();
        PlayerHand& hand = *tile.GetMostRecentHand();
        // On arrival in the opponent's hand, `LowerOpponent` straightens the tile, but only if it is raised.
        if (!hand.IsLocalHand()) tile.Raise();
        hand.AddToHand(tile);
        // With three tiles, the first two leave quietly and the third has the board checked once,
        // when no pending tile is left.
        if (square == squares.back())
            square->SetContainedTile(nullptr);
        else
            // Doesn't raise `OnBoardChanged`: the tiles that are still on the board could form a word by chance, which
            // would be announced.
            square->SetContainedTileWithoutPlacement(nullptr, /*sendSquareModified=*/false);
    }
    return static_cast<int>(squares.size());
}

void GameBoard::SendTilePlaced()
{
    PlaceTileBroadcast broadcast;
    // The message lists all pending tiles, not just the newest; if there are none, the list goes
    // out empty.
    for (const Ref<BoardSquare>& square : FindPlayedSquares())
        broadcast.m_placedTiles.push_back({square->GetX(), square->GetY(), square->GetCurrentTile()->GetTile()});
    GameFlow::Instance()->GetRoomConnection().Broadcast(PlaceTileBroadcast::GetPlaceTileBroadCastId(), broadcast,
                                                        OnlyToOpponent);
}

void GameBoard::ShakePendingTiles()
{
    for (const Ref<ActiveLetterTile>& tile : FindPlayedTiles())
        tile->RumbleTile();
}

void GameBoard::VerifyTilePositionOnBoard()
{
    const auto moveToMiddle = [](Transform& transform) {
        if (transform.GetLocalPosition() == Vector3(0, 0, 0)) return;
        Debug::Log("wrong positon", &transform.GetObject()); // spelt as the design has it
        transform.SetLocalPosition({0, 0, 0});
    };
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (const ActiveLetterTile* tile = square->GetCurrentTile()) {
            moveToMiddle(tile->GetAnimationNode());
            moveToMiddle(tile->GetTransform());
        }
}

void GameBoard::PlaceGhostTiles(const std::vector<TilePlacement>& placements)
{
    for (const TilePlacement& placement : placements) {
        if (!IsInBounds(placement.m_x, placement.m_y)) continue;
        BoardSquare& square = GetSquare(placement.m_x, placement.m_y);
        GhostTile& ghost = SceneObject::Instantiate(*m_ghostTileTemplate);
        ghost.GetTransform().SetPosition(square.GetTransform().GetPosition());
        ghost.Setup(placement.m_letter, square);
        square.SetGhostTile(ghost);
        m_ghostTiles.emplace_back(ghost);
        // By now the ghost must know its letter and be registered with its square and in the list,
        // as the highlight is found through these. A ghost placed later, but in a column further
        // left, takes the highlight over.
        TryShowGhostTileDragHilight();
    }
}

void GameBoard::TryShowGhostTileDragHilight()
{
    const GhostTile* next = GetFirstActiveGhostTile();
    for (const Ref<GhostTile>& ghost : m_ghostTiles)
        ghost->SetHighlightEnabled(ghost == next);
}

GhostTile* GameBoard::GetFirstActiveGhostTile() const
{
    // Goes by position, not by order of placement: of ghosts at (5, 7) and (4, 7), the one at x =
    // 4 comes first.
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (square->HasGhostTile() && !square->IsFilled()) return square->GetGhostTile();
    return nullptr;
}

bool GameBoard::VerifyTilesPlacedOnGhost(const std::vector<Ref<BoardSquare>>& playedSquares) const
{
    const auto ghostSquares = FindSquares([](const BoardSquare& square) { return square.HasGhostTile(); });
    if (ghostSquares.empty()) return true;
    // Four played tiles for three ghosts fail here, even if the three letters are right.
    if (ghostSquares.size() != playedSquares.size()) return false;
    return std::ranges::all_of(ghostSquares, [](const auto& square) {
        const ActiveLetterTile* tile = square->GetCurrentTile();
        return tile && Letters::ToText(tile->GetTile()->m_letter) == square->GetGhostTile()->GetLetter();
    });
}

void GameBoard::DeleteGhosts()
{
    // The squares let go of their ghosts first, so that none still refers to a destroyed object.
    for (const Ref<BoardSquare>& square : m_boardSquares)
        square->RemoveGhostTile();
    for (const Ref<GhostTile>& ghost : m_ghostTiles)
        ghost->GetObject().Destroy();
    m_ghostTiles.clear();
}
