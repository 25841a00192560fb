#pragma once

#include "platform/objects/Component.h"
#include "words/BoardTemplate.h"
#include "words/SimpleBoardSquare.h"

class ActiveBoardBlocker;
class ActiveLetterTile;
class GameBoard;
class GhostTile;
class Sprite;

// One square of the board: its bonus, and the tile, blocker and hint letter on it. Holds at most one tile and at most
// one blocker, and tells the board of every tile that comes or goes.
class BoardSquare : public Component {
public:
    int GetX() const { return m_x; }
    int GetY() const { return m_y; }
    ActiveLetterTile* GetCurrentTile() const { return m_currentTile.Get(); }
    ActiveBoardBlocker* GetCurrentBlocker() const { return m_currentBlocker.Get(); }
    bool IsFilled() const { return static_cast<bool>(m_currentTile); }
    // Filled with a tile that is there to stay.
    bool IsLocked() const;
    bool IsBlocked() const { return static_cast<bool>(m_currentBlocker); }
    bool IsStartTile() const { return m_isStartTile; }
    // 1 once the bonus is used.
    int32_t GetLetterMultiplier() const { return m_bonusUsed ? 1 : m_letterMultiplier; }
    int32_t GetWordMultiplier() const { return m_bonusUsed ? 1 : m_wordMultiplier; }
    bool IsBonusUsed() const { return m_bonusUsed; }
    // Whether the square is free and has no bonus. A used bonus counts as one.
    bool IsEmpty() const;
    bool HasGhostTile() const { return static_cast<bool>(m_ghostTile); }
    GhostTile* GetGhostTile() const { return m_ghostTile.Get(); }
    // With the tile that lies on it, pending or locked.
    SimpleBoardSquare GetSimpleBoardSquare() const;

    void SetUp(const BoardTemplate::BoardTemplateSquare& templateSquare, int x, int y, GameBoard& board,
               bool updateBonusSquare);
    // Hides the marking until the new one is set up.
    void ChangeBonuses(bool startTile, int32_t letterMultiplier, int32_t wordMultiplier);
    // Leaves the marking: the effect that follows takes it away.
    void ClearBoardSquare();
    // Shows the marking of the match's language. A used bonus keeps its marking.
    void SetupBonusSquareSprites();
    void HideBonusSquare();
    // Shows the blocker and the marking, in case no effect has done so.
    void ShowBlockerAndBonus();

    // After a move its squares' bonuses are used, until a booster takes the word away again.
    void LockBoardSquare() { m_bonusUsed = true; }
    void ResetBonusUsed() { m_bonusUsed = false; }

    // The tile slides in and belongs to the pending move. Null empties the square.
    void SetContainedTile(ActiveLetterTile* tile);
    // The same for a tile that the caller moves.
    void SetContainedTileWithoutPlacement(ActiveLetterTile* tile, bool sendSquareModified);
    // The other player laid the tile with that id here.
    void AddTileToSquareBroadCast(int32_t tileId);

    // Both do nothing while a tile lies on the square. A blocked square takes no second blocker.
    void AddBlockerToSquare(ActiveBoardBlocker& blocker);
    void RemoveBlocker();

    void SetGhostTile(GhostTile& ghost);
    void RemoveGhostTile() { m_ghostTile = nullptr; }

    void SetHighlight(bool on);
    void SetSelectionHighlight(bool on);
    Transform& GetLocationNode() const { return *m_locationNode; }

private:
    void ShowBonusSprite(std::string_view sprite);

    Ref<Sprite> m_startSpaceHierarchy;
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
