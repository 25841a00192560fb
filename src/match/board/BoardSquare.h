#pragma once

#include "platform/objects/Component.h"
#include "words/BoardTemplate.h"
#include "words/SimpleBoardSquare.h"

class ActiveBoardBlocker;
class ActiveLetterTile;
class GameBoard;
class GhostTile;
class Sprite;

// One square of the board: its bonus, and the tile, the blocker and the ghost tile on it, at most one of each. The
// square tells the board when its tile changes.
class BoardSquare : public Component {
public:
    int GetX() const { return m_x; }
    int GetY() const { return m_y; }
    ActiveLetterTile* GetCurrentTile() const { return m_currentTile.Get(); }
    ActiveBoardBlocker* GetCurrentBlocker() const { return m_currentBlocker.Get(); }
    bool IsFilled() const { return static_cast<bool>(m_currentTile); }
    // Whether a tile of an earlier move lies on the square. No player can pick it up.
    bool IsLocked() const;
    bool IsBlocked() const { return static_cast<bool>(m_currentBlocker); }
    bool IsStartTile() const { return m_isStartTile; }
    // The multipliers are 1 without a bonus, and once the bonus is used.
    int32_t GetLetterMultiplier() const { return m_bonusUsed ? 1 : m_letterMultiplier; }
    int32_t GetWordMultiplier() const { return m_bonusUsed ? 1 : m_wordMultiplier; }
    bool IsBonusUsed() const { return m_bonusUsed; }
    // Whether nothing lies on the square and it has no bonus, not even a used one.
    bool IsEmpty() const;
    bool HasGhostTile() const { return static_cast<bool>(m_ghostTile); }
    GhostTile* GetGhostTile() const { return m_ghostTile.Get(); }
    // Returns a snapshot of the square, with its tile, be it pending or locked.
    SimpleBoardSquare GetSimpleBoardSquare() const;

    // Gives the square its place and its bonus. `updateBonusSquare` also shows the bonus.
    void SetUp(const BoardTemplate::BoardTemplateSquare& templateSquare, int x, int y, GameBoard& board,
               bool updateBonusSquare);
    // Replaces the bonus and hides its sprite. `SetupBonusSquareSprites` shows the new one.
    void ChangeBonuses(bool startTile, int32_t letterMultiplier, int32_t wordMultiplier);
    // Removes the bonus, but doesn't hide its sprite: the booster's effect does that.
    void ClearBoardSquare();
    // Shows the sprite of the bonus, in the match's language, also if the bonus is used.
    void SetupBonusSquareSprites();
    void HideBonusSquare();
    // Shows the blocker and the bonus, in case no effect has done so.
    void ShowBlockerAndBonus();

    // A move uses up the bonuses of its squares. They count again if a booster removes the word.
    void LockBoardSquare() { m_bonusUsed = true; }
    void ResetBonusUsed() { m_bonusUsed = false; }

    // Makes the tile part of the pending move and lets it slide onto the square. Null empties the square.
    void SetContainedTile(ActiveLetterTile* tile);
    // Like `SetContainedTile`, but the caller moves the tile. `sendSquareModified` raises the board's `OnBoardChanged`.
    void SetContainedTileWithoutPlacement(ActiveLetterTile* tile, bool sendSquareModified);
    // Shows that the other player has laid the tile with this id on the square. Does nothing if the square isn't free.
    void AddTileToSquareBroadCast(int32_t tileId);

    // These two do nothing while a tile lies on the square. If there is a blocker already, no second one is added.
    void AddBlockerToSquare(ActiveBoardBlocker& blocker);
    void RemoveBlocker();

    void SetGhostTile(GhostTile& ghost);
    void RemoveGhostTile() { m_ghostTile = nullptr; }

    void SetHighlight(bool on);          // the square is below a dragged tile, or chosen as a booster's target
    void SetSelectionHighlight(bool on); // the player can choose the square as a booster's target
    Transform& GetLocationNode() const { return *m_locationNode; }

private:
    void ShowBonusSprite(std::string_view sprite);

    Ref<Sprite> m_startSpaceHierarchy; // the sprite of the bonus or of the start square
    Ref<SceneObject> m_highlightHierarchy;
    Ref<SceneObject> m_selectionHighlight;
    Ref<Transform> m_locationNode; // what lies on the square is its child

    Ref<ActiveLetterTile> m_currentTile;
    Ref<ActiveBoardBlocker> m_currentBlocker;
    int m_x = 0;
    int m_y = 0;
    bool m_isStartTile = false;
    Ref<GameBoard> m_board;
    int32_t m_letterMultiplier = 1;
    int32_t m_wordMultiplier = 1;
    bool m_bonusUsed = false;
    Ref<GhostTile> m_ghostTile;
    PUBLISH(BoardSquare, Component, m_startSpaceHierarchy, m_highlightHierarchy, m_selectionHighlight, m_locationNode)
};
