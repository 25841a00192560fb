#include "match/tiles/ActiveLetterTile.h"

#include "effects/VelocityAngler.h"
#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "match/tiles/DiscardAnimation.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/ClipPlayer.h"
#include "platform/motion/Tweens.h"
#include "platform/sound/Audio.h"
#include "platform/touch/ClickableItem.h"
#include "profile/TilebackLoader.h"
#include "ui/widgets/DraggableObject.h"
#include "ui/widgets/LocalLerpToPosition.h"
#include "words/Letters.h"

#include <algorithm>

REGISTER_COMPONENT(ActiveLetterTile)

namespace {

constexpr float GlideTime = 0.2f;
constexpr float DrawTime = 0.3f;
constexpr float OpponentLiftTime = 0.4f; // for which the other player's tile hangs over the hand before it is laid
constexpr float ShadowTime = 0.1f;
constexpr float ShadowInHand = 0.4f;
constexpr int RevealLayer = 2; // above the clips that raise and lower the tile
constexpr double LongPast = 1; // a time of the game's clock that is over: the tilting ends at once

} // namespace

// ---- letter and score ----

void ActiveLetterTile::SetUp(std::shared_ptr<Tile> tile, GamePlayer& player)
{
    m_owner = player;
    m_originalScore = tile->m_score;
    const Transform& points = m_scoreTextMesh->GetTransform();
    m_pointsAtRest = {points.GetLocalPosition(), points.GetLocalScale(), m_scoreTextMesh->GetColor()};
    SetTile(std::move(tile), /*refresh=*/true);

    const bool isLocal = player.IsLocalPlayer();
    m_interactionItem->OnDown.Add(this, [this] { OnClick(*this); }); // `OnClick` doesn't wait for the release
    m_draggable->OnDragBegin.Add(this, &ActiveLetterTile::OnDragLetterStart);
    m_draggable->OnDragUpdate.Add(this, &ActiveLetterTile::OnDragLetterUpdate);
    m_draggable->OnDragEnd.Add(this, &ActiveLetterTile::OnDragLetterEnd);
    SetDraggable(isLocal);

    for (const auto& clip : {m_flipToFaceDownAnimation, m_drawAnimation, m_flipToFaceUpRareAnimation,
                             m_flipToFaceUpEpicAnimation, m_flipToFaceUpBasicAnimation, m_normalBumpAnimation,
                             m_rareBumpAnimation, m_epicBumpAnimation, m_peekAnimation, m_unPeekAnimation})
        m_animation->SetLayer(clip, RevealLayer);

    FadeShadow(0, ShadowInHand);
    m_tilebackgroundMesh->SetSprite(isLocal ? "tile_own" : "tile_opponent"); // the front, behind letter and score
    const GameState& state = GameFlow::Instance()->GetGameState();
    m_tileBackLoader->LoadTileBack(isLocal ? state.GetLocalPlayerTileBackId() : state.GetOpponentPlayerTileBackId());
}

void ActiveLetterTile::SetTile(std::shared_ptr<Tile> tile, bool refresh)
{
    m_baseTile = std::move(tile);
    if (refresh) Refresh();
}

void ActiveLetterTile::Refresh()
{
    m_letterTextMesh->SetText(Letters::ToText(m_baseTile->m_letter));
    if (m_baseTile->m_score < 0) {
        m_scoreTextMesh->SetText("");
        return;
    }
    m_scoreTextMesh->SetText(std::to_string(m_baseTile->m_score));
    SetBuffed(m_baseTile->m_score > m_originalScore);
}

void ActiveLetterTile::SetBuffed(bool isBuffed)
{
    if (isBuffed == m_isBuffed) return;
    m_isBuffed = isBuffed;
    m_buffedMark->SetActive(isBuffed);
    m_buffedGlow->GetObject().SetActive(isBuffed && !m_isHighlighted);
    if (isBuffed)
        m_buffedParticleSystem->Play();
    else
        m_buffedParticleSystem->Stop();
}

void ActiveLetterTile::ObfuscateLetterAndScore()
{
    m_letterTextMesh->SetText("?");
    m_scoreTextMesh->SetText("?");
}

void ActiveLetterTile::UnobfuscateLetterAndScore() { Refresh(); }

bool ActiveLetterTile::IsBlocked() const { return m_tileModifier->IsBlocked(); }

// Turn 0 frees the tile.
void ActiveLetterTile::BlockUntil(int32_t turn)
{
    m_baseTile->m_blockedUntil = turn == 0 ? 0 : std::max(m_baseTile->m_blockedUntil, turn);
    if (turn == 0)
        m_tileModifier->RemoveAllModifiers();
    else
        m_tileModifier->ActivateLock(turn);
}

Renderer& ActiveLetterTile::GetTilebackMesh() const { return *m_tilebackMesh; }

Renderer& ActiveLetterTile::GetTilebackgroundMesh() const { return *m_tilebackgroundMesh; }

// ---- into a hand ----

void ActiveLetterTile::SetInHand(PlayerHand& hand, bool initialDrawAnimation)
{
    FadeShadow(ShadowTime, ShadowInHand);
    if (IsInitialState()) {
        DrawToHand(hand, initialDrawAnimation);
        return;
    }
    m_state = TileState::InHand;
    m_inHand = hand;
    Glide(GlideTime, &ActiveLetterTile::ArriveInHand);
    constexpr int32_t NoWord = 0; // the plainest animation
    FlipFace(!hand.IsLocalHand(), NoWord);
}

void ActiveLetterTile::DrawToHand(PlayerHand& hand, bool initialDrawAnimation)
{
    m_state = TileState::InHand;
    m_inHand = hand;
    if (initialDrawAnimation) Glide(DrawTime, &ActiveLetterTile::FlipDrawnTileFaceUp);
}

void ActiveLetterTile::DrawToHandEffect(PlayerHand& hand)
{
    m_state = TileState::InHand;
    m_inHand = hand;
    const bool wasPicked = hand.IsLocalHand() && !m_isFaceDown; // the player chose the tile, and has seen its face
    if (wasPicked) return Glide(DrawTime, &ActiveLetterTile::ArriveInHand);
    m_lerpController->StopAllSequences();
    KillTweens(GetTransform());
    GetTransform().SetLocalPosition({0, 0, 0});
    GetTransform().SetLocalEulerAngles({0, 0, 0});
    GetTransform().SetLocalScale(0);
    ScaleTo(GetTransform(), 1, DrawTime, Ease::OutCubic);
    FlipDrawnTileFaceUp();
}

void ActiveLetterTile::FlipDrawnTileFaceUp()
{
    if (m_inHand->IsLocalHand()) ShowFace();
}

void ActiveLetterTile::ArriveInHand()
{
    if (m_inHand->IsLocalHand())
        Lower();
    else
        LowerOpponent();
}

void ActiveLetterTile::Glide(float seconds, void (ActiveLetterTile::*arrive)())
{
    m_waitingToLand.Stop();
    KillTweens(GetTransform());
    m_lerpController->StartReturnLocal({0, 0, 0}, seconds, [this, arrive] { (this->*arrive)(); });
}

void ActiveLetterTile::RemoveFromHand()
{
    if (IsInHand()) m_inHand->RemoveFromHand(*this);
}

// ---- onto the board ----

void ActiveLetterTile::SetBoardSquare(BoardSquare& square)
{
    SetBoardSquareWithoutPlacement(square);
    Glide(GlideTime, &ActiveLetterTile::ArriveOnBoard);
}

void ActiveLetterTile::SetBoardSquareWithoutPlacement(BoardSquare& square)
{
    m_onSquare = square;
    m_state = TileState::PlayedForNextMove;
    if (m_owner->IsLocalPlayer()) ShowFace();
}

void ActiveLetterTile::ArriveOnBoard()
{
    Lower();
    FadeShadow(ShadowTime, 0); // no shadow on the board
}

void ActiveLetterTile::LockToBoard()
{
    if (!IsPlayedForNextMove()) return;
    m_state = TileState::LockedOnBoard;
    m_baseTile->m_burnsAt = Tile::Never;
    SetDraggable(false);
    m_velocityAngler->TurnOfAt(LongPast);
    RotateLocalTo(*m_angleVelocityNode, Vector3(0, 0, 0), GlideTime); // the tile may still be tilted
}

void ActiveLetterTile::MoveOpponentTileToSquare(BoardSquare* square)
{
    const bool wasInHand = IsInHand();
    OnDragLetterStart(); // lifts the tile, as if it was dragged
    if (!square) return;
    square->SetContainedTileWithoutPlacement(this, /*sendSquareModified=*/true);
    const auto land = [this] {
        Audio::Post("TILE_LAND", &GetObject());
        Glide(GlideTime, &ActiveLetterTile::ArriveOnBoard);
    };
    if (wasInHand)
        m_waitingToLand = CallLater(OpponentLiftTime, land);
    else
        land();
}

void ActiveLetterTile::ReturnOpponentTileToHand()
{
    if (!IsPlayedForNextMove()) return;
    OnDragLetterStart();        // lifts the tile, as if it was dragged
    m_inHand->AddToHand(*this); // the hand that had the tile last
}

// ---- out of the match ----

void ActiveLetterTile::DiscardTile(AnimationOptions animation)
{
    SetDraggable(false);                  // ends a drag, which would return the tile to the hand
    m_lerpController->StopAllSequences(); // the tile may still be flying into its hand
    RemoveFromHand();
    if (IsOnBoard()) {
        m_onSquare->SetContainedTile(nullptr);
        GetObject().SetParent(nullptr);
    }
    GameFlow::Instance()->GetTileBag().RemoveActiveLetterTile(*this);
    m_tileModifier->DiscardAllModifiers();
    if (animation == AnimationOptions::None) return; // the caller removes the tile from the screen

    if (animation == AnimationOptions::DiscardEffect) // `m_farewell` is the effect's template
        SceneObject::Instantiate(*m_farewell, GetTransform().GetPosition())
            .GetComponent<DiscardAnimation>()
            ->Discard(*this, /*faceUp=*/!m_isFaceDown); // destroys the tile at its end
    else
        GetObject().Destroy();
}
