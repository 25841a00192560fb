/*
 * Carries a tile from the hand or the board to where the finger drops it. The start of a drag
 * takes the tile from its place, each update moves it, lights the square below or makes room in
 * the hand, and the end lays it on the board or gives it back to its hand. The steps share
 * `m_tileDragPosition`, the highlighted square and `m_inHand`, which still names the hand that the
 * tile has left. Swaps in the hand and returns to it are broadcast to the opponent. The start also
 * serves to lift tiles for the other player's moves.
 */
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/popups/FeedbackMessage.h"
#include "match/state/MatchBroadcasts.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/HandSlot.h"
#include "match/tiles/PlayerHand.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"
#include "realtime/room/IRoomHandler.h"
#include "ui/widgets/DraggableObject.h"
#include "ui/widgets/LocalLerpToPosition.h"

namespace {

constexpr float PickUpTime = 0.12f;
constexpr float LiftedShadow = 0.28f;
constexpr float TopOfHand = -400;             // a tile that is dropped above this height was meant for the board
// Outside the player's own turn the longer `m_maxTimeSend` applies.
constexpr float SwapIntervalInOwnTurn = 0.1f; // seconds
constexpr Vector3 ProbeStart{0, 0, -300};     // in front of all squares and slots

const WorldValue<std::vector<ColliderHit>> s_hits; // reused, since a drag searches every frame

// What lies below a point. Either pointer is null if nothing of its kind was hit, and both may be
// set.
struct Below {
    BoardSquare* square = nullptr;
    HandSlot* slot = nullptr;
};

// Casts a ray along z from 300 units in front of the position: for z = 0 it starts at -300. If
// several squares or several slots are hit, the last one in the list counts.
Below FindBelow(Vector3 position)
{
    Below below;
    BoxCollider::HitAll({position + ProbeStart, {0, 0, 1}}, *s_hits);
    for (const ColliderHit& hit : *s_hits) {
        if (auto* square = hit.collider->GetComponent<BoardSquare>()) below.square = square;
        if (auto* slot = hit.collider->GetComponent<HandSlot>()) below.slot = slot;
    }
    return below;
}

} // namespace

void ActiveLetterTile::SetDraggable(bool draggable) { m_draggable->SetDragEnabled(draggable); }

bool ActiveLetterTile::IsDraggable() const { return m_draggable->IsDragEnabled(); }

void ActiveLetterTile::OnDragLetterStart()
{
    // The parent must be read first, since the tile is detached from it further down.
    if (const SceneObject* parent = GetObject().GetParent()) // the drag begins above the slot or square
        m_tileDragPosition = Vector3(Vector2(parent->GetTransform().GetPosition()), m_dragOffset.z);
    // A landing that is still pending would pull the tile down to its square after it has been
    // lifted again.
    m_waitingToLand.Stop();
    CancelEffect();
    if (IsPlayedForNextMove()) {
        GameFlow::Instance()->GetGameBoard().DisconnectTile(*this);
        GetObject().SetParent(nullptr);
        Raise();
    } else if (IsInHand()) {
        // Must come before the tile leaves the hand, because `Peek` ignores tiles that aren't in
        // one.
        if (m_isPeekedAt) Peek(false);
        RemoveFromHand();
        if (m_owner->IsLocalPlayer())
            Raise();
        else
            RaiseOpponent();
    }
    if (m_owner->IsLocalPlayer()) {
        ShowFace(); // the tile may have been picked up while it was still face down
        // The tile may still be growing after `DrawToHandEffect`. For the other player's tile this
        // step is left out: `RaiseOpponent` has just started to turn the same transform.
        KillTweens(GetTransform());
        ScaleTo(GetTransform(), 1, PickUpTime, Ease::OutCubic); // a tile in the hand may have another size
    }
    FadeShadow(PickUpTime, LiftedShadow);
    Audio::Post("TILE_PICK_UP", &GetObject());
    // Set last, because the branches above, `Peek` and `RemoveFromHand` still depend on the old
    // state.
    m_state = TileState::Dragging;
}

void ActiveLetterTile::OnDragLetterUpdate(Vector3 point)
{
    // Until the finger has moved farther than in a tap, the tile stays where it was. `FakeDrag` adds the offset again.
    FakeDrag(m_draggable->HasMoved() ? point : m_tileDragPosition - m_dragOffset);
    // Searches below the point to which the tile is moving, not below the tile itself, which may
    // lag behind.
    const Below below = FindBelow(m_tileDragPosition);
    // Between squares and slots the last answer stays: a tile that moves from a slot into a gap
    // still counts as over the hand.
    if (below.square || below.slot) m_dropedInHand = below.slot != nullptr;
    // Without a highlighted square the tile can't be laid, so a finished turn or a blocked tile
    // leads back to the hand.
    HighlightSquare(m_owner->IsTurnFinished() || IsBlocked() ? nullptr : below.square);
    if (below.slot) MakeRoomInHand(*below.slot);
}

void ActiveLetterTile::FakeDrag(Vector3 point)
{
    m_tileDragPosition = point + m_dragOffset;
    m_lerpController->MoveTowards(m_tileDragPosition);
}

void ActiveLetterTile::HighlightSquare(BoardSquare* square)
{
    // Called on every update of the drag, but the squares are only told when the highlight moves.
    if (m_currentlyHighlightedBoardSquare == square) return;
    if (m_currentlyHighlightedBoardSquare) m_currentlyHighlightedBoardSquare->SetHighlight(false);
    if (square) square->SetHighlight(true);
    m_currentlyHighlightedBoardSquare = square;
}

void ActiveLetterTile::MakeRoomInHand(const HandSlot& slot)
{
    const int index = slot.GetIndex();
    // `m_inHand` is the hand that the dragged tile came from. Only an occupied slot of that hand
    // has to be cleared.
    if (&slot.GetPlayerHand() != m_inHand.Get() || !m_inHand->GetAtIndex(index)) return; // another hand's, or free
    m_inHand->PushFreeSlot(index);
    if (m_owner->IsLocalPlayer()) SendSwapTileBroadcast(index);
}

void ActiveLetterTile::OnDragLetterEnd()
{
    // Must run before the highlight is cleared, since the highlighted square is the target.
    const bool isLaid = TryLayOnBoard();
    HighlightSquare(nullptr);
    if (isLaid) return;

    if (FeedbackMessage* feedback = FeedbackMessage::Instance()) {
        constexpr auto Error = FeedbackMessage::FeedbackType::Error;
        constexpr auto Middle = FeedbackMessage::MessagePosition::Middle;
        // Tells a failed move from mere sorting of the hand: after the turn has ended, a drop at
        // height -350 gets the message, one at -450 doesn't.
        if (m_owner->IsTurnFinished() && !m_dropedInHand && m_tileDragPosition.y > TopOfHand)
            feedback->ShowFeedbackMessage("feedback.tries_place_tile", Error, Middle);
        else if (IsBlocked())
            feedback->ShowFeedbackMessage("feedback.tries_place_blocked_tile", Error, Middle);
    }

    SendReturnTileToHand();
    // `m_inHand` is still the hand from which the tile was dragged.
    if (const HandSlot* slot = FindBelow(m_tileDragPosition).slot)
        m_inHand->AddToHand(*this, slot->GetIndex());
    else
        m_inHand->AddToHand(*this);
    Audio::Post("TILE_RETURN_TO_HAND", &GetObject());
}

bool ActiveLetterTile::TryLayOnBoard()
{
    BoardSquare* square = m_currentlyHighlightedBoardSquare.Get();
    // Checked again on release, because the turn may have ended since the last update lit the
    // square.
    if (!square || m_owner->IsTurnFinished() || IsBlocked()) return false;
    if (square->IsFilled() || square->IsBlocked()) square = GetClosestEmptySquare();
    if (!square) return false;

    Audio::Post("TILE_LAND", &GetObject());
    square->SetContainedTile(this);
    GameFlow::Instance()->GetGameBoard().SendTilePlaced();
    return true;
}

// Needs a highlighted square. Returns null if all its neighbours are filled or blocked, and the
// tile then goes back to the hand.
BoardSquare* ActiveLetterTile::GetClosestEmptySquare() const
{
    BoardSquare* closest = nullptr;
    float leastDistance = 0;
    for (const Ref<BoardSquare>& square :
         GameFlow::Instance()->GetGameBoard().GetNeighbouringSquares(*m_currentlyHighlightedBoardSquare)) {
        if (square->IsFilled() || square->IsBlocked()) continue;
        const float distance = glm::distance(square->GetTransform().GetPosition(), m_tileDragPosition);
        // The first free square is taken as it is, a later one only if it is nearer. Of distances
        // 80, 50 and 50 the second wins.
        if (closest && distance >= leastDistance) continue;
        closest = square.Get();
        leastDistance = distance;
    }
    return closest;
}

void ActiveLetterTile::SendSwapTileBroadcast(int slotToSwapIndex)
{
    const GameFlow& match = *GameFlow::Instance();
    const float shortestInterval = match.IsLocalPlayersTurn() ? SwapIntervalInOwnTurn : m_maxTimeSend;
    // Limits how often swaps are sent while the finger sweeps over the hand. After a broadcast at
    // 12.0, one at 12.6 goes out in the player's own turn, but not outside it with the default of
    // 1 second. A swap that comes too early isn't kept for later.
    if (Time::Now() <= m_time + shortestInterval) return;
    m_time = Time::Now();
    SwapTileInHandBroadcast broadcast;
    broadcast.m_tile = m_baseTile;
    broadcast.m_slotToSwapIndex = slotToSwapIndex;
    match.GetRoomConnection().Broadcast(SwapTileInHandBroadcast::GetSwapTileBroadCastId(), broadcast, OnlyToOpponent);
}

// Sends only the tile's record, without the slot to which it returns.
void ActiveLetterTile::SendReturnTileToHand()
{
    ReturnToHandBroadcast broadcast;
    broadcast.m_tile = m_baseTile;
    GameFlow::Instance()->GetRoomConnection().Broadcast(ReturnToHandBroadcast::GetReturnToHandBroadcastId(), broadcast,
                                                        OnlyToOpponent);
}
