#include "match/board/GhostTile.h"

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Time.h"
#include "words/Letters.h"

REGISTER_COMPONENT(GhostTile)

namespace {

constexpr Vector3 LiftedPosition{0, 30, -10};
constexpr Vector3 LiftedScale{1.4f, 1.4f, 1};
constexpr float LiftTime = 0.4f;
constexpr float HintInterval = 2;
constexpr float FlightTime = 1;
constexpr float JumpHeight = 10;
constexpr int JumpCount = 1;
constexpr float LightUpTime = 0.3f;
constexpr float HideTime = 0.1f;

} // namespace

void GhostTile::Setup(std::string letter, BoardSquare& square)
{
    m_letter = std::move(letter);
    m_boardSquare = square;
    m_textMesh->SetText(m_letter);
    m_highlightTextMesh->SetText(m_letter);
    StartSequence(AnimateFromTile());
}

ActiveLetterTile* GhostTile::GetMatchingTileInHand() const
{
    const auto matches = [&](const ActiveLetterTile& tile) {
        return Letters::ToText(tile.GetTile()->m_letter) == m_letter;
    };
    const GameFlow& match = *GameFlow::Instance();
    for (const auto& tile : match.GetLocalPlayer().GetPlayerHand().GetAllActiveLetterTiles())
        if (matches(*tile)) return tile.Get();
    // The player may have laid the tile on a wrong square.
    for (const auto& tile : match.GetGameBoard().FindPlayedTiles())
        if (!tile->GetBoardSquare()->HasGhostTile() && matches(*tile)) return tile.Get();
    return nullptr;
}

void GhostTile::SetHighlightEnabled(bool enabled)
{
    if (enabled == m_highlightEnabled) return;
    if (enabled) m_activeLetterTile = GetMatchingTileInHand();
    SetTileLifted(enabled);
    m_highlightEnabled = enabled;
}

void GhostTile::SetTileLifted(bool isLifted)
{
    if (!m_activeLetterTile || !m_activeLetterTile->IsInHand()) return;
    Transform& node = m_activeLetterTile->GetAnimationNode();
    KillTweens(node);
    ScaleTo(node, isLifted ? LiftedScale : Vector3(1), LiftTime);
    MoveLocalTo(node, isLifted ? LiftedPosition : Vector3(0), LiftTime);
    RotateLocalTo(node, Vector3(0, 0, 0), LiftTime);
    m_activeLetterTile->Refresh(); // `KillTweens` may have ended a booster's effect that had changed the tile's face
}

bool GhostTile::IsTileDragged() const
{
    return m_highlightEnabled && m_activeLetterTile && m_activeLetterTile->IsDragged();
}

Sequence GhostTile::AnimateFromTile()
{
    // Each round flies one hint from the tile to the square, or hides the hint if the player is dragging the tile.
    for (;;) {
        const bool wasDragged = IsTileDragged(); // when this round began
        // If the matching tile has left the hand, another tile with the same letter may still be in the hand.
        if (m_highlightEnabled && !wasDragged && !(m_activeLetterTile && m_activeLetterTile->IsInHand()))
            m_activeLetterTile = GetMatchingTileInHand();
        if (wasDragged)
            HideHint();
        else if (m_highlightEnabled && m_activeLetterTile)
            FlyHint();
        // Waits for the next hint. When the player picks the tile up, the hint has to end at once.
        const double nextHint = Time::Now() + HintInterval;
        const auto wasPickedUp = [&] { return !wasDragged && IsTileDragged(); };
        while (Time::Now() < nextHint && !wasPickedUp())
            co_await NextFrame();
    }
}

void GhostTile::FlyHint()
{
    SetTileLifted(true); // again for each hint, since moving a tile within the hand lowers it
    const Transform& tile = m_activeLetterTile->GetTransform();
    const Transform& square = m_boardSquare->GetTransform();
    KillTweens(*m_dragHighlight);
    m_dragHighlight->SetLocalScale(tile.GetLocalScale());
    m_dragHighlight->SetPosition(tile.GetPosition());
    m_dragHighlight->SetRotation(tile.GetRotation());
    ScaleTo(*m_dragHighlight, 1, FlightTime);
    JumpTo(*m_dragHighlight, square.GetPosition(), JumpHeight, JumpCount, FlightTime, Ease::OutSine);
    RotateTo(*m_dragHighlight, square.GetRotation(), FlightTime, Ease::OutSine);
    FlashHint();
}

void GhostTile::FlashHint()
{
    for (Renderer* renderer : GetHintRenderers()) {
        KillTweens(*renderer);
        AlphaTo(*renderer, 1, LightUpTime);
        AlphaTo(*renderer, 0, FlightTime).SetDelay(LightUpTime);
    }
}

void GhostTile::HideHint()
{
    for (Renderer* renderer : GetHintRenderers()) {
        KillTweens(*renderer);
        AlphaTo(*renderer, 0, HideTime);
    }
}

std::array<Renderer*, 2> GhostTile::GetHintRenderers() const
{
    return {m_highlightTextMesh.Get(), m_dragHighlight->GetComponentInChildren<Renderer>()};
}
