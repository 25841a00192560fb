/*
 * Builds the grid of squares from a template, answers searches over it and plays the reveal of a
 * finished move. `SetUpFrom` has to run before anything else, as the other methods work on the
 * grid that it fills; `SetupBonusSquares` follows once the match knows its language. The searches
 * read the squares' current state and return references in new lists. The reveal turns over the
 * move's tiles first and then hands them to the score display, which asks the board for the rest
 * of their words.
 */
#include "match/board/GameBoard.h"

#include "effects/AnimatedStartSquare.h"
#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardScoreDisplay.h"
#include "match/board/BoardSquare.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"

#include <algorithm>

REGISTER_COMPONENT(GameBoard)

namespace {

constexpr float RevealInterval = 0.2f; // seconds from one tile of a word to the next

} // namespace

void GameBoard::OnWake() { SetUpFrom(m_boardTemplate); }

void GameBoard::SetUpFrom(std::shared_ptr<const BoardTemplate> boardTemplate)
{
    m_boardTemplate = std::move(boardTemplate);
    const int width = m_boardTemplate->m_width, height = m_boardTemplate->m_height;
    m_boardSquares = Grid<Ref<BoardSquare>>(width, height);
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            BoardSquare& square = SceneObject::Instantiate(*m_squareTemplate, &m_boardHierarchy->GetObject());
            // Counts in squares from the middle of the board, with row 0 at the top. On a board of
            // 15 by 15, square (0, 0) gets (-7, 7) and square (7, 7) gets (0, 0); with a width of
            // 4 the first column is at -1.5.
            const Vector2 fromMiddle(static_cast<float>(x) - static_cast<float>(width - 1) / 2,
                                     static_cast<float>(height - 1) / 2 - static_cast<float>(y));
            square.GetTransform().SetLocalPosition(Vector3(fromMiddle * m_boardSquareSize, 0));
            m_boardSquares(x, y) = square;
            // `SetupBonusSquares` shows the bonuses once the language is known.
            square.SetUp(m_boardTemplate->GetSquare(x, y), x, y, *this, /*updateBonusSquare=*/false);
            // `SetUp` without `updateBonusSquare` leaves the sprite alone, so a sprite that is
            // active in the square's template would stay visible.
            square.HideBonusSquare();
        }
}

void GameBoard::SetupBonusSquares()
{
    for (const Ref<BoardSquare>& square : m_boardSquares)
        square->SetupBonusSquareSprites();
}

Grid<SimpleBoardSquare> GameBoard::GetBoardState() const
{
    Grid<SimpleBoardSquare> state(Width(), Height());
    // Both grids have the same size and are walked in the same order, so one step in each keeps
    // them on the same square.
    auto copy = state.begin();
    for (const Ref<BoardSquare>& square : m_boardSquares) {
        *copy = square->GetSimpleBoardSquare();
        // With a locked CAT and a pending S, the state holds only CAT. The bonus below the S stays
        // in it.
        if (!copy->m_locked) { // empty, or with a pending tile, which is left out
            copy->m_filled = false;
            copy->m_filledWith = nullptr;
        }
        ++copy;
    }
    return state;
}

// Takes a plain function pointer, so a lambda passed as the condition can't capture anything.
std::vector<Ref<BoardSquare>> GameBoard::FindSquares(bool (*condition)(const BoardSquare&)) const
{
    std::vector<Ref<BoardSquare>> found;
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (condition(*square)) found.push_back(square);
    return found;
}

std::vector<Ref<ActiveLetterTile>> GameBoard::FindTiles(bool pending) const
{
    std::vector<Ref<ActiveLetterTile>> found;
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (ActiveLetterTile* tile = square->GetCurrentTile(); tile && tile->IsPlayedForNextMove() == pending)
            found.emplace_back(tile);
    return found;
}

std::vector<Ref<BoardSquare>> GameBoard::FindPlayedSquares(bool includeStartSquare) const
{
    // `IsFilled` has to be asked first, as `GetCurrentTile` is null on a square without a tile.
    std::vector<Ref<BoardSquare>> played = FindSquares(
        [](const BoardSquare& square) { return square.IsFilled() && square.GetCurrentTile()->IsPlayedForNextMove(); });
    if (!includeStartSquare) std::erase_if(played, [](const auto& square) { return square->IsStartTile(); });
    return played;
}

std::vector<Ref<BoardSquare>> GameBoard::FindAllBonusSquares() const
{
    return FindSquares([](const BoardSquare& square) {
        // The getters return 1 for a used bonus, so such a square isn't found. A square below a
        // pending tile can be, since tiles aren't checked.
        return (square.GetLetterMultiplier() > 1 || square.GetWordMultiplier() > 1) && !square.IsStartTile() &&
               !square.IsBlocked();
    });
}

std::vector<Ref<BoardSquare>> GameBoard::FindAllEmptyBasicBoardTiles() const
{
    return FindSquares([](const BoardSquare& square) {
        // Not the same as `BoardSquare::IsEmpty`: a free square whose double letter is used counts
        // here, because its getter returns 1, but not there.
        return !square.IsFilled() && square.GetLetterMultiplier() == 1 && square.GetWordMultiplier() == 1 &&
               !square.IsStartTile() && !square.IsBlocked();
    });
}

std::vector<Ref<ActiveBoardBlocker>> GameBoard::FindAllBoardBlockers() const
{
    std::vector<Ref<ActiveBoardBlocker>> blockers;
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (square->IsBlocked()) blockers.emplace_back(square->GetCurrentBlocker());
    return blockers;
}

std::vector<Ref<ActiveLetterTile>>
GameBoard::FindSequenceTilesForPositions(const std::vector<Ref<ActiveLetterTile>>& tiles) const
{
    std::vector<Ref<ActiveLetterTile>> found = tiles; // the locked tiles of their words are added below
    std::vector<Ref<BoardSquare>> squares;
    // The list must not contain null; `ShowWordScore` removes such entries before it calls this.
    for (const Ref<ActiveLetterTile>& tile : tiles)
        // `GetBoardSquare` still returns the last square of a tile that has left the board.
        if (BoardSquare* square = tile->GetBoardSquare(); square && square->GetCurrentTile() == tile.Get())
            squares.emplace_back(square);
    // If S is laid behind a locked CAT, the result is S and then C, A and T. A locked tile that
    // belongs to two of the words is added once, and a tile that is neither given nor locked is
    // left out.
    for (const WordSequence& word : FindSequencesForPositions(squares))
        for (const Ref<BoardSquare>& square : word.GetPositions())
            if (square->IsLocked() && std::ranges::find(found, square->GetCurrentTile()) == found.end())
                found.emplace_back(square->GetCurrentTile());
    return found;
}

std::vector<Ref<BoardSquare>> GameBoard::GetNeighbouringSquares(const BoardSquare& square) const
{
    std::vector<Ref<BoardSquare>> neighbours;
    // Diagonal squares don't count. A corner of the board has two neighbours, a square on its edge
    // three and any other four.
    for (const auto [stepX, stepY] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
        if (IsInBounds(square.GetX() + stepX, square.GetY() + stepY))
            neighbours.emplace_back(GetSquare(square.GetX() + stepX, square.GetY() + stepY));
    return neighbours;
}

bool GameBoard::IsSquaresOnStartSquare(const std::vector<Ref<BoardSquare>>& squares) const
{
    return std::ranges::any_of(squares, [](const auto& square) { return square->IsStartTile(); });
}

// The result is taken by value, so that the coroutine has its own copy while it waits.
Sequence GameBoard::AnimatePlayedWord(MoveResult moveResult)
{
    const bool isLocal = moveResult.IsLocalPlayer();
    std::vector<Ref<ActiveLetterTile>> tiles;
    // A square that has been emptied since the move has no tile to reveal.
    for (const Ref<BoardSquare>& square : moveResult.GetPlayedPositions())
        if (square->IsFilled()) tiles.emplace_back(square->GetCurrentTile());

    // Stays 0 if no tile is left, and the score then follows without a delay.
    float lastRevealDuration = 0;
    for (const Ref<ActiveLetterTile>& tile : tiles) { // a booster may destroy a tile while this waits
        // The tiles of the player's own small word move all at once, other tiles one after the other.
        const bool isOwnSmallWord = tile && isLocal && moveResult.GetScore() <= tile->GetScoreToShowRareReveal();
        // Five tiles start after 0.2, 0.4, 0.6, 0.8 and 1 second. The wait comes before the second
        // check for null, which catches a tile that was destroyed meanwhile.
        if (!isOwnSmallWord) co_await Seconds(RevealInterval);
        if (tile) lastRevealDuration = tile->Reveal(moveResult.GetScore(), isLocal);
    }

    const GameFlow& match = *GameFlow::Instance();
    BoardScoreDisplay& display = isLocal ? *m_localPlayerScoreDisplay : *m_opponentPlayerScoreDisplay;
    const GamePlayer& player = isLocal ? match.GetLocalPlayer() : match.GetOpponentPlayer();
    // The score trails wait until the last tile has finished its reveal. The display counts up to
    // the player's score, so that score must already include this word.
    co_await display.ShowWordScore(lastRevealDuration, player.GetScore(), tiles);
}

void GameBoard::PingStartSquares()
{
    // A start square without an animated marking among its children is passed over.
    for (const Ref<BoardSquare>& square : m_boardSquares)
        if (square->IsStartTile())
            if (auto* marking = square->GetComponentInChildren<AnimatedStartSquare>()) marking->AnimateHighlight();
}

void GameBoard::ShowProfilePicture()
{
    m_localPlayerScoreDisplay->ShowProfilePicture();
    m_opponentPlayerScoreDisplay->ShowProfilePicture();
}
