/*
 * Moves a letter tile between a hand, the air and the board, and keeps its state, its raised flag
 * and its glide in step. SetInHand and the two square setters record the new holder and set the
 * state that goes with it. PickUp undoes a pending placement and is the first step of both moves
 * shown for the opponent. SetUp has to come first, because the texts are drawn from the record it
 * stores.
 */
#include "matchscreen/tiles/ActiveLetterTile.h"

#include "match/BoardSquare.h"
#include "match/GameBoard.h"
#include "match/Letters.h"
#include "match/PlayerHand.h"
#include "match/TileBag.h"
#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"
#include "matchscreen/tiles/ActiveLetterTileModifier.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"

void ActiveLetterTile::SetUp(std::shared_ptr<Tile> tile, GamePlayer& player)
{
    m_owner = player;
    SetTile(std::move(tile), true);
    m_interactionItem->OnDown.Add(this, [this] { OnClick(*this); });
}

void ActiveLetterTile::SetTile(std::shared_ptr<Tile> tile, bool refresh)
{
    m_baseTile = std::move(tile);
    if (refresh) Refresh();
}

void ActiveLetterTile::Refresh()
{
    m_letterTextMesh->SetText(Letters::ToText(m_baseTile->m_letter));
    // A negative score leaves the text empty, while a score of 0 is still shown.
    m_scoreTextMesh->SetText(m_baseTile->m_score < 0 ? "" : std::to_string(m_baseTile->m_score));
}

bool ActiveLetterTile::IsBlocked() const { return m_tileModifier->IsBlocked(); }

Transform& ActiveLetterTile::GetAnimationNode() const { return *m_animationNode; }

void ActiveLetterTile::SetInHand(PlayerHand& hand, bool initialDrawAnimation)
{
    // Read before the state changes below. A new tile glides for 0.3 seconds, and only if the draw
    // is to be animated; a tile that has been in use glides for 0.2 seconds in either case.
    const bool isNew = IsInitialState();
    if (!isNew || initialDrawAnimation) Glide(isNew ? 0.3f : 0.2f);
    m_state = TileState::InHand;
    m_inHand = hand;
    m_isFaceDown = !hand.IsLocalHand();
    m_isRaised = false;
}

void ActiveLetterTile::Glide(float seconds)
{
    // Ends a glide that is still under way, so that old and new tweens don't pull the transform in
    // different directions.
    KillTweens(GetTransform());
    MoveLocalTo(GetTransform(), {0, 0, 0}, seconds, Ease::OutCubic);
    RotateLocalTo(GetTransform(), Vector3(0, 0, 0), seconds, Ease::OutCubic);
    ScaleTo(GetTransform(), 1, seconds, Ease::OutCubic);
}

void ActiveLetterTile::SetBoardSquare(BoardSquare& square)
{
    SetBoardSquareWithoutPlacement(square);
    Glide(0.2f);
    m_isRaised = false;
}

// Records the square and the state but starts no motion and leaves the raised flag alone;
// MoveOpponentTileToSquare adds both itself.
void ActiveLetterTile::SetBoardSquareWithoutPlacement(BoardSquare& square)
{
    m_onSquare = square;
    m_state = TileState::PlayedForNextMove;
}

void ActiveLetterTile::RemoveFromHand()
{
    if (IsInHand()) m_inHand->RemoveFromHand(*this);
}

void ActiveLetterTile::LockToBoard()
{
    // Any other state is kept, so a tile in a hand or in the air can't become locked.
    if (IsPlayedForNextMove()) m_state = TileState::LockedOnBoard;
}

void ActiveLetterTile::PickUp()
{
    if (IsPlayedForNextMove()) {
        GameFlow::Instance()->GetGameBoard().DisconnectTile(*this);
        GetObject().SetParent(nullptr);
    }
    RemoveFromHand();
    Raise();
    Audio::Post("TILE_PICK_UP", &GetObject());
    // Set last, because the checks above, including the one in RemoveFromHand, need the state that
    // the tile had before.
    m_state = TileState::Dragging;
}

void ActiveLetterTile::MoveOpponentTileToSquare(BoardSquare* square)
{
    PickUp();
    if (!square) return;
    Audio::Post("TILE_LAND", &GetObject());
    square->SetContainedTileWithoutPlacement(this, true);
    Glide(0.2f);
    m_isRaised = false;
}

void ActiveLetterTile::ReturnOpponentTileToHand()
{
    if (!IsPlayedForNextMove()) return;
    PickUp();
    // PickUp leaves the hand reference as it was, so the tile goes back to the hand it was last
    // in.
    m_inHand->AddToHand(*this, true, true);
}

void ActiveLetterTile::DiscardTile(AnimationOptions animation)
{
    RemoveFromHand();
    if (IsOnBoard()) {
        m_onSquare->SetContainedTile(nullptr);
        GetObject().SetParent(nullptr);
    }
    GameFlow::Instance()->GetTileBag().RemoveActiveLetterTile(*this);
    // With None the object outlives the discard; the other two options both destroy it here.
    if (animation != AnimationOptions::None) GetObject().Destroy();
}

void ActiveLetterTile::SetTileHighlight(bool highlightActive, bool correctWord)
{
    m_isHighlighted = highlightActive;
    m_isInCorrectWord = correctWord;
}

float ActiveLetterTile::Reveal(int32_t wordScore, bool localPlayer)
{
    m_isFaceDown = false;
    return 0;
}
