/*
 * Keeps what lies on one square and which bonus it has, and shows both. `SetUp` has to come before
 * a tile is laid, since it supplies the board to which both `SetContainedTile` methods report. The
 * multipliers and the used flag are stored apart, so a bonus that a move has used up can count
 * again later. Blockers are added and removed without a report to the board.
 */
#include "match/board/BoardSquare.h"

#include "effects/AnimatedStartSquare.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/GameBoard.h"
#include "match/board/GhostTile.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/Sprite.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "words/BoardLanguageSettings.h"

REGISTER_COMPONENT(BoardSquare)

bool BoardSquare::IsLocked() const { return m_currentTile && m_currentTile->IsLockedOnBoard(); }

bool BoardSquare::IsEmpty() const
{
    // Reads the stored multipliers, not the getters, which return 1 for a used bonus. A used
    // double word square still has `m_wordMultiplier` 2 and so isn't empty.
    return !m_isStartTile && !IsBlocked() && !IsFilled() && m_wordMultiplier == 1 && m_letterMultiplier == 1;
}

SimpleBoardSquare BoardSquare::GetSimpleBoardSquare() const
{
    SimpleBoardSquare square;
    // 0 stands for no blocker, which works because the enumerators of `BoardBlockerType` start at
    // 1.
    square.m_blocked = m_currentBlocker ? static_cast<int32_t>(m_currentBlocker->GetBlockerType()) : 0;
    square.m_blockedUntil = m_currentBlocker ? m_currentBlocker->GetTurn() : 0;
    square.m_filled = IsFilled();
    square.m_locked = IsLocked();
    square.m_startSquare = m_isStartTile;
    // The getters give 1 for a used bonus, so the snapshot can be scored without a look at
    // `m_bonusUsed`.
    square.m_letterMultiplier = GetLetterMultiplier();
    square.m_wordMultiplier = GetWordMultiplier();
    if (m_currentTile) square.m_filledWith = m_currentTile->GetTile();
    square.m_bonusUsed = m_bonusUsed;
    return square;
}

void BoardSquare::SetUp(const BoardTemplate::BoardTemplateSquare& templateSquare, int x, int y, GameBoard& board,
                        bool updateBonusSquare)
{
    m_board = board;
    m_x = x;
    m_y = y;
    // The switch sets one kind of bonus at most, so the others must be neutral first. A square
    // that changes from double word to double letter would otherwise multiply both.
    ClearBoardSquare();
    switch (templateSquare.m_squareType) {
    case BoardTemplate::SquareType::StartSpace:
        m_isStartTile = true;
        break;
    case BoardTemplate::SquareType::MultiplyWord:
        m_wordMultiplier = templateSquare.m_multiplier;
        break;
    case BoardTemplate::SquareType::MultiplyLetter:
        m_letterMultiplier = templateSquare.m_multiplier;
        break;
    case BoardTemplate::SquareType::Normal:
        break;
    }
    if (updateBonusSquare) SetupBonusSquareSprites();
}

void BoardSquare::ChangeBonuses(bool startTile, int32_t letterMultiplier, int32_t wordMultiplier)
{
    HideBonusSquare();
    m_isStartTile = startTile;
    m_letterMultiplier = letterMultiplier;
    m_wordMultiplier = wordMultiplier;
}

// Removes only the bonus, not what lies on the square.
void BoardSquare::ClearBoardSquare()
{
    m_isStartTile = false;
    m_letterMultiplier = 1;
    m_wordMultiplier = 1;
}

void BoardSquare::SetupBonusSquareSprites()
{
    // Without a bonus none of the branches below shows a sprite, so the old one has to be hidden
    // here.
    HideBonusSquare();
    if (m_isStartTile) {
        ShowBonusSprite("square_start");
        if (auto* sweep = GetComponentInChildren<AnimatedStartSquare>()) sweep->StartAnimation();
        return;
    }
    const BoardLanguageSettings& language = GameFlow::Instance()->GetLanguageSettings();
    // The word bonus goes first: a square with both multipliers shows only that one. Any
    // multiplier above 2 gets the triple sprite.
    if (m_wordMultiplier > 1)
        ShowBonusSprite(m_wordMultiplier == 2 ? language.GetDoubleWordName() : language.GetTripleWordName());
    else if (m_letterMultiplier > 1)
        ShowBonusSprite(m_letterMultiplier == 2 ? language.GetDoubleLetterName() : language.GetTripleLetterName());
}

void BoardSquare::ShowBonusSprite(std::string_view sprite)
{
    // In spite of its name, `m_startSpaceHierarchy` shows any bonus, not only the start square.
    m_startSpaceHierarchy->SetSprite(sprite);
    m_startSpaceHierarchy->GetObject().SetActive(true);
}

void BoardSquare::HideBonusSquare() { m_startSpaceHierarchy->GetObject().SetActive(false); }

void BoardSquare::ShowBlockerAndBonus()
{
    if (m_currentBlocker) m_currentBlocker->GetObject().SetActive(true);
    // If the start square is shown already, it stays as it is: `SetupBonusSquareSprites` would restart its animation.
    if (!m_isStartTile || !m_startSpaceHierarchy->GetObject().IsActive()) SetupBonusSquareSprites();
}

void BoardSquare::SetContainedTile(ActiveLetterTile* tile)
{
    // Set before the tile and the board are told, so that both already find the new state here.
    // The tile that lay here before isn't told, and its `GetBoardSquare` can still return this
    // square.
    m_currentTile = tile;
    if (tile) {
        tile->GetObject().SetParent(&m_locationNode->GetObject());
        tile->SetBoardSquare(*this);
    }
    m_board->SetSquareModified(*this, tile, /*applyHighlights=*/true, /*sendOnSquareModified=*/true);
}

void BoardSquare::SetContainedTileWithoutPlacement(ActiveLetterTile* tile, bool sendSquareModified)
{
    m_currentTile = tile;
    if (tile) {
        tile->GetObject().SetParent(&m_locationNode->GetObject());
        tile->SetBoardSquareWithoutPlacement(*this);
    }
    // The board hears of the change in any case, also when the tile is null; only the highlights
    // are left out, and `OnBoardChanged` is up to the caller.
    m_board->SetSquareModified(*this, tile, /*applyHighlights=*/false, sendSquareModified);
}

// Shows where the other player has laid a tile. Sends no broadcast, in spite of its name.
void BoardSquare::AddTileToSquareBroadCast(int32_t tileId)
{
    if (IsBlocked() || IsFilled()) return;
    // An id without an active tile is ignored. `m_currentTile` isn't set here: the move is left to
    // the tile.
    if (ActiveLetterTile* tile = GameFlow::Instance()->GetTileBag().GetActiveTileWithId(tileId))
        tile->MoveOpponentTileToSquare(this);
}

void BoardSquare::AddBlockerToSquare(ActiveBoardBlocker& blocker)
{
    if (IsBlocked() || IsFilled()) return;
    m_currentBlocker = blocker;
    // Keeps the block's local position, which `BoardEffectLoader` has set to (0, 0, 0), so the
    // block lands in the middle of this square.
    blocker.GetObject().SetParent(&m_locationNode->GetObject(), KeptTransform::Local);
}

void BoardSquare::RemoveBlocker()
{
    // Drops only the reference. The block's object lives on, so that it can still play its
    // breaking animation, and whoever removes it must see to its end.
    if (!IsFilled()) m_currentBlocker = nullptr;
}

void BoardSquare::SetGhostTile(GhostTile& ghost) { m_ghostTile = ghost; }

void BoardSquare::SetHighlight(bool on) { m_highlightHierarchy->SetActive(on); }

void BoardSquare::SetSelectionHighlight(bool on) { SceneObjectExtensions::CustomActivate(*m_selectionHighlight, on); }
