#pragma once

#include "match/Tile.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>

class ActiveLetterTileModifier;
class BoardSquare;
class ClickableItem;
class GamePlayer;
class PlayerHand;
class TextMesh;

// A letter tile on the screen: in a hand, on its way, or on the board.
class ActiveLetterTile : public Component {
public:
    enum class TileState : int32_t {
        Initial = 0,
        InHand = 1,
        Dragging = 2,
        PlayedForNextMove = 3, // on the board, may be taken back
        LockedOnBoard = 4,
    };
    enum class AnimationOptions : int32_t { DiscardEffect = 0, Destroy = 1, None = 2 };

    Event<ActiveLetterTile&> OnClick; // at the touch

    // Binds a new scene tile to its record and owner.
    void SetUp(std::shared_ptr<Tile> tile, GamePlayer& player);
    const std::shared_ptr<Tile>& GetTile() const { return m_baseTile; }
    void SetTile(std::shared_ptr<Tile> tile, bool refresh);
    // Shows the record's letter and score.
    void Refresh();
    int32_t GetScore() const { return m_baseTile->m_score; }
    GamePlayer& GetOwner() const { return *m_owner; }

    TileState GetTileState() const { return m_state; }
    bool IsInitialState() const { return m_state == TileState::Initial; }
    bool IsInHand() const { return m_state == TileState::InHand; }
    bool IsDragged() const { return m_state == TileState::Dragging; }
    bool IsPlayedForNextMove() const { return m_state == TileState::PlayedForNextMove; }
    bool IsLockedOnBoard() const { return m_state == TileState::LockedOnBoard; }
    bool IsOnBoard() const { return IsPlayedForNextMove() || IsLockedOnBoard(); }
    bool IsBlocked() const;

    // Both stay known when the tile has left them.
    PlayerHand* GetMostRecentHand() const { return m_inHand.Get(); }
    BoardSquare* GetBoardSquare() const { return m_onSquare.Get(); }
    ActiveLetterTileModifier* GetTileModifier() const { return m_tileModifier.Get(); }
    Transform& GetAnimationNode() const;
    // A word worth more than this is revealed tile by tile.
    int GetScoreToShowRareReveal() const { return m_scoreToShowRareReveal; }

    // Called by the hand or the square that has taken the tile.
    void SetInHand(PlayerHand& hand, bool initialDrawAnimation);
    void SetBoardSquare(BoardSquare& square);
    void SetBoardSquareWithoutPlacement(BoardSquare& square);

    void SetDraggable(bool draggable) { m_isDraggable = draggable; }
    bool IsDraggable() const { return m_isDraggable; }
    // Whoever's turn it is: what isn't locked on the board may be moved about.
    void SetTurn(bool) { SetDraggable(!IsLockedOnBoard()); }

    void RemoveFromHand();
    // A pending tile stays for good.
    void LockToBoard();
    // Shows what the other player does: the tile goes to a square, or hangs in the air without one.
    void MoveOpponentTileToSquare(BoardSquare* square);
    void ReturnOpponentTileToHand();
    // Takes the tile out of the match.
    void DiscardTile(AnimationOptions animation);

    void Raise() { m_isRaised = true; }
    // The glow of a tile that is part of the word being laid out.
    void SetTileHighlight(bool highlightActive, bool correctWord = false);
    bool IsHighlighted() const { return m_isHighlighted; }
    bool IsHighlightedAsCorrect() const { return m_isHighlighted && m_isInCorrectWord; }
    void RumbleTile() {}
    // Shows the tile of a played word; returns how many seconds that takes.
    float Reveal(int32_t wordScore, bool localPlayer);

private:
    void PickUp();
    // To the middle of what it lies on, upright and in its size.
    void Glide(float seconds);

    Ref<TextMesh> m_letterTextMesh;
    Ref<TextMesh> m_scoreTextMesh;
    Ref<ClickableItem> m_interactionItem;
    Ref<Transform> m_animationNode;
    int m_scoreToShowEpicReveal = 30;
    int m_scoreToShowRareReveal = 10;
    Ref<ActiveLetterTileModifier> m_tileModifier;

    std::shared_ptr<Tile> m_baseTile;
    Ref<GamePlayer> m_owner;
    TileState m_state = TileState::Initial;
    Ref<PlayerHand> m_inHand;
    Ref<BoardSquare> m_onSquare;
    bool m_isFaceDown = true;
    bool m_isRaised = false;
    bool m_isDraggable = false;
    bool m_isHighlighted = false;
    bool m_isInCorrectWord = false;
    PUBLISH(ActiveLetterTile, Component, m_letterTextMesh, m_scoreTextMesh, m_interactionItem, m_animationNode,
            m_scoreToShowEpicReveal, m_scoreToShowRareReveal, m_tileModifier)
};
