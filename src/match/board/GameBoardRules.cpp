#include "match/board/BoardSquare.h"
#include "match/board/BoardWord.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "words/BoardLanguageSettings.h"
#include "words/Dictionary.h"
#include "words/Points.h"

#include <algorithm>

MoveResult GameBoard::VerifyAndScoreCurrentPlacement() const
{
    GameFlow& match = *GameFlow::Instance();
    MoveResult result(match.IsLocalPlayersTurn(), false, 0); // invalid until the move has passed all checks
    result.SetPlayedPositions(FindBoardPositionsForPlacedTiles());
    const auto& played = result.GetPlayedPositions();
    if (!VerifyPlacedTiles(played)) return result;
    const std::vector<WordSequence> words = FindSequencesForPositions(played);
    if (words.empty()) return result;

    bool isAnchored = false;
    int32_t score = 0;
    for (const WordSequence& word : words) {
        if (!match.GetDictionary().ContainsWord(word.GetWord())) return result;
        isAnchored |= word.IsOnStartTile() || word.UsesExistingTiles();
        score = Points::Sum(score, word.GetScore());
    }
    if (!isAnchored) return result;

    score = Points::Sum(score, match.GetLanguageSettings().GetLengthBonus(played.size()));
    result.SetScore(Points::Product(m_scoreModifier, score));
    result.SetIsValid(true);
    const WordSequence& primary = *GetPrimarySequenceForPositions(words, played);
    result.SetWord(primary.GetWord());
    result.SetPrimaryWordPositions(primary.GetPositions());
    return result;
}

bool GameBoard::VerifyPlacedTiles(const std::vector<Ref<BoardSquare>>& playedPositions) const
{
    if (playedPositions.empty()) return false;
    const auto byX = std::ranges::minmax(playedPositions, {}, [](const auto& square) { return square->GetX(); });
    const auto byY = std::ranges::minmax(playedPositions, {}, [](const auto& square) { return square->GetY(); });
    const int minX = byX.min->GetX(), maxX = byX.max->GetX();
    const int minY = byY.min->GetY(), maxY = byY.max->GetY();
    if (minX != maxX && minY != maxY) return false;
    for (int x = minX; x <= maxX; ++x)
        for (int y = minY; y <= maxY; ++y)
            if (!GetSquare(x, y).IsFilled()) return false;
    return true;
}

std::vector<WordSequence>
GameBoard::FindSequencesForPositions(const std::vector<Ref<BoardSquare>>& playedPositions) const
{
    std::vector<WordSequence> words;
    GetSequencesForPositionsByDirection(playedPositions, 1, 0, words); // across
    GetSequencesForPositionsByDirection(playedPositions, 0, 1, words); // down
    return words;
}

void GameBoard::GetSequencesForPositionsByDirection(std::vector<Ref<BoardSquare>> positions, int moveX, int moveY,
                                                    std::vector<WordSequence>& toAppend) const
{
    while (!positions.empty()) {
        std::vector<Ref<BoardSquare>> word = {positions.front()};
        positions.erase(positions.begin());
        const int startX = word[0]->GetX(), startY = word[0]->GetY();
        for (const int direction : {1, -1}) {
            int x = startX + moveX * direction, y = startY + moveY * direction;
            for (; IsInBounds(x, y); x += moveX * direction, y += moveY * direction) {
                BoardSquare& square = GetSquare(x, y);
                // Only a faulty state from the room puts a tile and a blocker on the same square.
                const bool isLockedUnderBlocker = square.IsBlocked() && square.IsLocked();
                if (!square.IsFilled() || isLockedUnderBlocker) break; // the word ends here
                // So that the same word isn't found again from this square.
                std::erase(positions, &square);
                word.push_back(square);
            }
        }
        if (word.size() < 2) continue;
        // In reading order: within one line, only one of the two coordinates grows.
        std::ranges::sort(word, {}, [](const auto& square) { return square->GetX() + square->GetY(); });
        toAppend.emplace_back(std::move(word));
    }
}

const WordSequence* GameBoard::GetPrimarySequenceForPositions(const std::vector<WordSequence>& sequences,
                                                              const std::vector<Ref<BoardSquare>>& playedPositions)
{
    if (sequences.empty()) return nullptr;
    for (const WordSequence& word : sequences) {
        const auto isPlayed = [&](const auto& square) {
            return std::ranges::find(playedPositions, square) != playedPositions.end();
        };
        if (std::ranges::count_if(word.GetPositions(), isPlayed) >= 2) return &word;
    }
    return &sequences.front(); // the move is a single tile, so no word has two of its tiles
}

void GameBoard::LockInSubmission(const MoveResult& moveResult)
{
    for (const Ref<BoardSquare>& square : moveResult.GetPlayedPositions()) {
        ActiveLetterTile* tile = square->GetCurrentTile();
        if (!tile || !tile->IsPlayedForNextMove()) continue;
        tile->LockToBoard();
        square->LockBoardSquare(); // uses up its bonus
    }
    ClearHighlights();
    m_resultsPerRound.push_back(moveResult);
}

void GameBoard::LockInSubmissionSoft(const MoveResult& moveResult, Grid<SimpleBoardSquare>& snapshot) const
{
    for (const Ref<BoardSquare>& square : moveResult.GetPlayedPositions()) {
        const ActiveLetterTile* tile = square->GetCurrentTile();
        if (!tile || !tile->IsPlayedForNextMove()) continue;
        SimpleBoardSquare& copy = snapshot(square->GetX(), square->GetY());
        copy.m_filledWith = tile->GetTile();
        copy.m_filled = true;
        copy.m_bonusUsed = true;
        // `m_locked` stays false: this is how the receiver tells the tiles of the last move from earlier ones.
    }
}

void GameBoard::SetScoreModifier(int32_t modifier)
{
    m_scoreModifier = modifier;
    OnBoardChanged(); // the player's word is scored again
}

std::vector<std::shared_ptr<const BoardWord>> GameBoard::GetAllBoardWords() const
{
    // A `BoardWord` has only the squares of the move's own tiles, not those of earlier tiles in the word.
    std::vector<std::shared_ptr<const BoardWord>> words;
    for (const MoveResult& move : m_resultsPerRound)
        words.push_back(std::make_shared<BoardWord>(move.GetPlayedPositions()));
    return words;
}

void GameBoard::RemoveLastMove()
{
    if (!m_resultsPerRound.empty()) m_resultsPerRound.pop_back();
}
