#pragma once

#include "platform/motion/Clip.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Operations.h"
#include "words/Tile.h"

#include <memory>

class ActiveLetterTileModifier;
class BoardSquare;
class ClickableItem;
class ClipPlayer;
class DraggableObject;
class GamePlayer;
class HandSlot;
class LocalLerpToPosition;
class ParticleSystem;
class PlayerHand;
class Renderer;
class RumbleLocalTransform;
class Sprite;
class TextMesh;
class TilebackLoader;
class VelocityAngler;

// A letter tile on the screen: in a hand, under the finger, or on the board.
//
// The hand's slot or the square that takes the tile becomes the parent of its object, and then tells it to move there.
class ActiveLetterTile : public Component {
public:
    enum class TileState : int32_t {
        Initial = 0,
        InHand = 1,
        Dragging = 2,          // lifted, by the finger or for the other player
        PlayedForNextMove = 3, // on the board, may be taken back
        LockedOnBoard = 4,
    };
    enum class AnimationOptions : int32_t { DiscardEffect = 0, Destroy = 1, None = 2 };

    Event<ActiveLetterTile&> OnClick; // when it is touched, not when it is released

    // Binds a new scene tile to its record and owner.
    void SetUp(std::shared_ptr<Tile> tile, GamePlayer& player);
    const std::shared_ptr<Tile>& GetTile() const { return m_baseTile; }
    void SetTile(std::shared_ptr<Tile> tile, bool refresh);
    // Shows the record's letter and score, and lights up when the score has risen.
    void Refresh();
    // "?", while an effect mixes the tiles up.
    void ObfuscateLetterAndScore();
    void UnobfuscateLetterAndScore();
    int32_t GetScore() const { return m_baseTile->m_score; }
    GamePlayer& GetOwner() const { return *m_owner; }

    TileState GetTileState() const { return m_state; }
    bool IsInitialState() const { return m_state == TileState::Initial; }
    bool IsInHand() const { return m_state == TileState::InHand; }
    bool IsDragged() const { return m_state == TileState::Dragging; }
    bool IsPlayedForNextMove() const { return m_state == TileState::PlayedForNextMove; }
    bool IsLockedOnBoard() const { return m_state == TileState::LockedOnBoard; }
    bool IsOnBoard() const { return IsPlayedForNextMove() || IsLockedOnBoard(); }
    // A booster keeps it from being played.
    bool IsBlocked() const;
    // Until the turn with that index begins; 0 sets it free. The lock is hidden until its effect shows it.
    void BlockUntil(int32_t turn);

    // Both stay known when the tile has left them.
    PlayerHand* GetMostRecentHand() const { return m_inHand.Get(); }
    BoardSquare* GetBoardSquare() const { return m_onSquare.Get(); }

    // ---- from place to place ----

    // Called by the hand or the square that has taken the tile.
    void SetInHand(PlayerHand& hand, bool initialDrawAnimation);
    void SetBoardSquare(BoardSquare& square);
    void SetBoardSquareWithoutPlacement(BoardSquare& square);

    // Moves a newly drawn tile into its first hand. The local player's tiles turn face up once they have arrived.
    void DrawToHand(PlayerHand& hand, bool initialDrawAnimation);
    // The same for a tile that is in its slot already: it grows there instead of flying in.
    void DrawToHandEffect(PlayerHand& hand);
    void RemoveFromHand();
    // A pending tile stays for good.
    void LockToBoard();
    // Shows what the other player does: the tile goes to a square, or hangs in the air without one.
    void MoveOpponentTileToSquare(BoardSquare* square);
    void ReturnOpponentTileToHand();
    // Takes the tile out of the match.
    void DiscardTile(AnimationOptions animation);

    // ---- the finger ----

    void SetDraggable(bool draggable);
    bool IsDraggable() const;
    // In either player's turn, tiles can be moved about from when they have reached a hand until they are locked on the
    // board.
    void SetTurn(bool isPlayersTurn) { SetDraggable(!IsLockedOnBoard() && !IsInitialState()); }
    // Moves the tile a step towards a point, as if dragged there, but ignores what lies below it.
    void FakeDrag(Vector3 point);

    // ---- looks ----

    void Raise();
    void Lower();
    // These two are for tiles in the other player's hand.
    void RaiseOpponent();
    void LowerOpponent();

    // The next three return how many seconds they take. The higher the word's score, the more is made of it.
    float Reveal(int32_t wordScore, bool localPlayer);
    float Bump(int32_t wordScore);
    float FlipFace(bool shouldBeFaceDown, int32_t wordScore);
    bool IsFaceDown() const { return m_isFaceDown; }
    // Only plays the animation: `IsFaceDown` doesn't change.
    void PlayFlipAnimation();
    // Lets the player look at the face of a tile in the other player's hand.
    void Peek(bool show);
    // A word worth more than this is revealed tile by tile.
    int GetScoreToShowRareReveal() const { return m_scoreToShowRareReveal; }

    // The glow of a tile that is part of the word being laid out.
    void SetTileHighlight(bool highlightActive, bool correctWord = false);
    bool IsHighlighted() const { return m_isHighlighted; }
    bool IsHighlightedAsCorrect() const { return m_isHighlighted && m_isInCorrectWord; }

    void EnableDustEffect();
    void EnableEpicDustEffect();
    // How dark the shadow is: 0 … 1.
    void FadeShadow(float duration, float alpha);
    void FadeOutShadow(float duration) { FadeShadow(duration, 0); }
    void FlipTile(float duration);
    void HideLetter();
    void RumbleTile();
    void StartRumbleTile();
    void StopRumbleTile();

    // ---- for effects ----

    ActiveLetterTileModifier* GetTileModifier() const { return m_tileModifier.Get(); }
    // The node that effects and hints move, while the tile's own transform belongs to its slot, its square or the
    // finger. At rest it is at the origin, upright and in size 1. Every animation must end there, not where it found
    // the node, since another one may have been running.
    Transform& GetAnimationNode() const { return *m_animationNode; }
    // Ends what moves the node, and brings it to rest. Every effect begins so.
    void ResetAnimationNode();
    // Called when the tile is taken away from an effect. It also shows its record at once, as the effect would have
    // done at its end.
    void CancelEffect();
    // How the score stands on the face when no effect moves it.
    struct PointsAtRest {
        Vector3 place, size;
        Color color;
    };
    const PointsAtRest& GetPointsAtRest() const { return m_pointsAtRest; }
    TextMesh& GetScoreTextMesh() const { return *m_scoreTextMesh; }
    Renderer& GetTilebackMesh() const;
    Renderer& GetTilebackgroundMesh() const;

protected:
    void OnLateUpdate() override;

private:
    // Moves to the middle of what it lies on, upright and in its size; then calls `arrive`.
    void Glide(float seconds, void (ActiveLetterTile::*arrive)());
    void ArriveInHand();
    void ArriveOnBoard();
    void TurnUpDrawnTile();

    void OnDragLetterStart();
    void OnDragLetterUpdate(Vector3 point);
    void OnDragLetterEnd();
    void LightSquare(BoardSquare* square);
    void MakeRoom(const HandSlot& slot);
    bool LandOnBoard();
    BoardSquare* GetClosestEmptySquare() const;
    void SendSwapTileBroadcast(int slotToSwapIndex);
    void SendReturnTileToHand();

    void SetBuffed(bool isBuffed);
    float Play(const std::shared_ptr<const Clip>& clip);
    Sequence ShowForAWhile(Ref<SceneObject> effect, float seconds);
    Sequence FadeShadowTo(float alpha, float duration);

    Ref<TextMesh> m_letterTextMesh;
    Ref<TextMesh> m_scoreTextMesh;
    Ref<ClickableItem> m_interactionItem;
    Ref<Sprite> m_tilebackMesh;
    Ref<Sprite> m_tilebackgroundMesh; // the ground of the face
    Ref<DraggableObject> m_draggable;
    Vector3 m_dragOffset{0, 0, 0}; // from the finger
    Ref<LocalLerpToPosition> m_lerpController;
    Ref<RumbleLocalTransform> m_rumbler;
    Ref<Transform> m_angleVelocityNode; // leans into the movement
    Ref<Transform> m_animationNode;
    Ref<Renderer> m_shadowSprite;
    Ref<Renderer> m_glowSprite;
    Ref<ClipPlayer> m_animation;
    std::shared_ptr<const Clip> m_raiseAnimation;
    std::shared_ptr<const Clip> m_lowerAnimation;
    std::shared_ptr<const Clip> m_raiseOpponentAnimation;
    std::shared_ptr<const Clip> m_lowerOpponentAnimation;
    std::shared_ptr<const Clip> m_flipToFaceDownAnimation;
    std::shared_ptr<const Clip> m_flipToFaceUpRareAnimation;
    std::shared_ptr<const Clip> m_drawAnimation;
    std::shared_ptr<const Clip> m_flipToFaceUpEpicAnimation;
    std::shared_ptr<const Clip> m_flipToFaceUpBasicAnimation;
    std::shared_ptr<const Clip> m_normalBumpAnimation;
    std::shared_ptr<const Clip> m_rareBumpAnimation;
    std::shared_ptr<const Clip> m_epicBumpAnimation;
    std::shared_ptr<const Clip> m_peekAnimation;
    std::shared_ptr<const Clip> m_unPeekAnimation;
    Ref<TilebackLoader> m_tileBackLoader;
    int m_scoreToShowEpicReveal = 30;
    int m_scoreToShowRareReveal = 10;
    Ref<SceneObject> m_dustEffect;
    Ref<SceneObject> m_epicDustEffect;
    Color m_highlightColor;
    Color m_highlightCorrectWordColor;
    Ref<ActiveLetterTileModifier> m_tileModifier;
    Ref<VelocityAngler> m_velocityAngler;
    Ref<Renderer> m_buffedGlow;
    Ref<SceneObject> m_buffedMark; // below the score
    Ref<ParticleSystem> m_buffedParticleSystem;
    Ref<SceneObject> m_farewell; // a template
    float m_maxTimeSend = 1;     // between two broadcasts of moves within the hand, outside the player's turn

    Vector3 m_tileDragPosition{0, 0, 0}; // where the finger wants it
    double m_time = 0;                   // of the last such broadcast
    std::shared_ptr<Tile> m_baseTile;
    int32_t m_originalScore = 0;
    PointsAtRest m_pointsAtRest;
    Ref<GamePlayer> m_owner;
    TileState m_state = TileState::Initial;
    Ref<PlayerHand> m_inHand;
    Ref<BoardSquare> m_onSquare;
    bool m_isFaceDown = true;
    bool m_isPeekedAt = false;
    bool m_isRaised = false;
    bool m_dropedInHand = false; // the finger was last over a hand
    bool m_isBuffed = false;     // the score is above that of its letter
    bool m_isHighlighted = false;
    bool m_isInCorrectWord = false;
    Ref<BoardSquare> m_currentlyHighlightedBoardSquare;
    RunningSequence m_waitingToLand;
    RunningSequence m_shadowFade;
    PUBLISH(ActiveLetterTile, Component, m_letterTextMesh, m_scoreTextMesh, m_interactionItem, m_tilebackMesh,
            m_tilebackgroundMesh, m_draggable, m_dragOffset, m_lerpController, m_rumbler, m_angleVelocityNode,
            m_animationNode, m_shadowSprite, m_glowSprite, m_animation, m_raiseAnimation, m_lowerAnimation,
            m_raiseOpponentAnimation, m_lowerOpponentAnimation, m_flipToFaceDownAnimation, m_flipToFaceUpRareAnimation,
            m_drawAnimation, m_flipToFaceUpEpicAnimation, m_flipToFaceUpBasicAnimation, m_normalBumpAnimation,
            m_rareBumpAnimation, m_epicBumpAnimation, m_peekAnimation, m_unPeekAnimation, m_tileBackLoader,
            m_scoreToShowEpicReveal, m_scoreToShowRareReveal, m_dustEffect, m_epicDustEffect, m_highlightColor,
            m_highlightCorrectWordColor, m_tileModifier, m_velocityAngler, m_buffedGlow, m_buffedMark,
            m_buffedParticleSystem, m_farewell, m_maxTimeSend)
    OPERATIONS(Component, EnableDustEffect, EnableEpicDustEffect)
};
