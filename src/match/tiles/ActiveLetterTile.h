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
// A hand or a square that gets the tile becomes its parent, and then calls `SetInHand` or `SetBoardSquare`, which move
// the tile there.
class ActiveLetterTile : public Component {
public:
    enum class TileState : int32_t {
        Initial = 0, // not in a hand yet
        InHand = 1,
        Dragging = 2,          // lifted, by the finger or for the other player
        PlayedForNextMove = 3, // on the board, may be taken back
        LockedOnBoard = 4,
    };
    enum class AnimationOptions : int32_t {
        DiscardEffect = 0,
        Destroy = 1, // vanishes at once
        None = 2,    // stays on the screen, until the caller destroys it
    };

    Event<ActiveLetterTile&> OnClick; // when the tile is touched, not when it is released

    // Binds a new scene tile to its record and owner.
    void SetUp(std::shared_ptr<Tile> tile, GamePlayer& player);
    const std::shared_ptr<Tile>& GetTile() const { return m_baseTile; }
    void SetTile(std::shared_ptr<Tile> tile, bool refresh);
    // Shows the record's letter and score, and lights up when the score has risen.
    void Refresh();
    // Shows "?" as letter and score, while an effect mixes the tiles up.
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
    // Whether a booster keeps the tile from being played.
    bool IsBlocked() const;
    // Keeps the tile from being played until the turn with this index begins; 0 frees the tile. The lock is hidden
    // until its effect shows it.
    void BlockUntil(int32_t turn);

    // The last hand and the last square that had the tile, also after it has left them.
    PlayerHand* GetMostRecentHand() const { return m_inHand.Get(); }
    BoardSquare* GetBoardSquare() const { return m_onSquare.Get(); }

    // ---- between hand and board ----

    // Called by the hand or the square that has got the tile.
    void SetInHand(PlayerHand& hand, bool initialDrawAnimation);
    void SetBoardSquare(BoardSquare& square);
    void SetBoardSquareWithoutPlacement(BoardSquare& square);

    // Moves a newly drawn tile into its first hand. The local player's tiles turn face up once they have arrived.
    void DrawToHand(PlayerHand& hand, bool initialDrawAnimation);
    // Like `DrawToHand`, but the tile grows in its slot instead of flying there.
    void DrawToHandEffect(PlayerHand& hand);
    void RemoveFromHand();
    // Makes a pending tile a permanent part of the board.
    void LockToBoard();
    // These two show what the other player does with the tile. Where the room's state demands it, they also move the
    // local player's tiles. Without a square the tile stays lifted.
    void MoveOpponentTileToSquare(BoardSquare* square);
    void ReturnOpponentTileToHand();
    // Removes the tile from the match.
    void DiscardTile(AnimationOptions animation);

    // ---- dragging ----

    void SetDraggable(bool draggable);
    bool IsDraggable() const;
    // Lets the player drag the tile unless it is locked on the board, or hasn't been in a hand yet. It makes no
    // difference whose turn it is.
    void SetTurn(bool isPlayersTurn) { SetDraggable(!IsLockedOnBoard() && !IsInitialState()); }
    // Moves the tile a step towards a point, as if it was dragged there. Squares and slots below don't react.
    void FakeDrag(Vector3 point);

    // ---- appearance ----

    void Raise();
    void Lower();
    // These two are for tiles in the other player's hand.
    void RaiseOpponent();
    void LowerOpponent();

    // The next three return how many seconds their animation takes. The higher the word's score, the more elaborate is
    // the animation. `FlipFace` plays that of a drawn tile if the score is negative.
    float Reveal(int32_t wordScore, bool localPlayer);
    float Bump(int32_t wordScore);
    float FlipFace(bool shouldBeFaceDown, int32_t wordScore);
    // Turns the tile face up, like a drawn one, unless it is face up already.
    void ShowFace() { FlipFace(false, -1); }
    bool IsFaceDown() const { return m_isFaceDown; }
    // Only plays the animation: `IsFaceDown` doesn't change.
    void PlayFlipAnimation();
    // Lets the player look at the face of a tile in the other player's hand.
    void Peek(bool show);
    // A word worth more than this is revealed tile by tile.
    int GetScoreToShowRareReveal() const { return m_scoreToShowRareReveal; }

    // Lets a tile of the pending word glow, or ends that. The glow has another colour if the word is valid.
    void SetTileHighlight(bool highlightActive, bool correctWord = false);
    bool IsHighlighted() const { return m_isHighlighted; }
    bool IsHighlightedAsCorrect() const { return m_isHighlighted && m_isInCorrectWord; }

    void EnableDustEffect();
    void EnableEpicDustEffect();
    // Changes the darkness of the shadow to `alpha`, 0 … 1.
    void FadeShadow(float duration, float alpha);
    void FadeOutShadow(float duration) { FadeShadow(duration, 0); }
    // Turns the tile over, whichever side is up. Only for a tile that leaves the match.
    void FlipTile(float duration);
    void HideLetter();
    void RumbleTile();
    void StartRumbleTile();
    void StopRumbleTile();

    // ---- for effects ----

    ActiveLetterTileModifier* GetTileModifier() const { return m_tileModifier.Get(); }
    // The node that effects and hints move, while the tile's own transform belongs to its slot, its square or the
    // finger. At rest the node is at the origin, upright and in size 1. Every animation must end like this, and not as
    // it found the node: another animation may have been running.
    Transform& GetAnimationNode() const { return *m_animationNode; }
    // Ends whatever moves the node, and lets it glide to rest. Every effect begins with this call.
    void ResetAnimationNode();
    // Ends an effect on the tile early: brings the node to rest, and shows letter and score, as the effect would have
    // done at its end.
    void CancelEffect();
    // The look of the score's text when no effect changes it.
    struct PointsAtRest {
        Vector3 position, scale;
        Color color;
    };
    const PointsAtRest& GetPointsAtRest() const { return m_pointsAtRest; }
    TextMesh& GetScoreTextMesh() const { return *m_scoreTextMesh; }
    Renderer& GetTilebackMesh() const;
    Renderer& GetTilebackgroundMesh() const;

protected:
    void OnLateUpdate() override;

private:
    // Moves the tile to the middle of its parent, upright and in full size, then calls `arrive`.
    void Glide(float seconds, void (ActiveLetterTile::*arrive)());
    void ArriveInHand();
    void ArriveOnBoard();
    void FlipDrawnTileFaceUp();

    void OnDragLetterStart();
    void OnDragLetterUpdate(Vector3 point);
    void OnDragLetterEnd();
    // Highlights this square only, or none if `square` is null.
    void HighlightSquare(BoardSquare* square);
    // Frees the slot below the dragged tile.
    void MakeRoomInHand(const HandSlot& slot);
    // Lays the tile on the highlighted square, or on a free one beside it. Returns whether it could be laid.
    bool TryLayOnBoard();
    BoardSquare* GetClosestEmptySquare() const;
    void SendSwapTileBroadcast(int slotToSwapIndex);
    void SendReturnTileToHand();

    void SetBuffed(bool isBuffed);
    float Play(const std::shared_ptr<const Clip>& clip);
    Sequence ShowFor(Ref<SceneObject> effect, float seconds);
    Sequence FadeShadowTo(float alpha, float duration);

    Ref<TextMesh> m_letterTextMesh;
    Ref<TextMesh> m_scoreTextMesh;
    Ref<ClickableItem> m_interactionItem;
    Ref<Sprite> m_tilebackMesh;
    Ref<Sprite> m_tilebackgroundMesh; // the front, behind letter and score
    Ref<DraggableObject> m_draggable;
    Vector3 m_dragOffset{0, 0, 0}; // from the finger
    Ref<LocalLerpToPosition> m_lerpController;
    Ref<RumbleLocalTransform> m_rumbler;
    Ref<Transform> m_angleVelocityNode; // tilts while the tile moves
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
    int m_scoreToShowEpicReveal = 30; // a word worth more than this gets the epic animations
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
    Ref<SceneObject> m_farewell; // a template whose `DiscardAnimation` removes a discarded tile
    float m_maxTimeSend = 1;     // least seconds between two `SwapTileInHandBroadcast`s outside the player's turn

    Vector3 m_tileDragPosition{0, 0, 0}; // to which the dragged tile is moving
    double m_time = 0;                   // when the last `SwapTileInHandBroadcast` was sent
    std::shared_ptr<Tile> m_baseTile;
    int32_t m_originalScore = 0;
    PointsAtRest m_pointsAtRest;
    Ref<GamePlayer> m_owner;
    TileState m_state = TileState::Initial;
    Ref<PlayerHand> m_inHand; // these two stay set after the tile has left them
    Ref<BoardSquare> m_onSquare;
    bool m_isFaceDown = true;
    bool m_isPeekedAt = false;
    bool m_isRaised = false;
    bool m_dropedInHand = false; // the finger was last over a hand
    bool m_isBuffed = false;     // the score is above that of its letter
    bool m_isHighlighted = false;
    bool m_isInCorrectWord = false;
    Ref<BoardSquare> m_currentlyHighlightedBoardSquare;
    RunningSequence m_waitingToLand; // after the other player's tile was lifted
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
