/*
 * Derives a word's text, score and flags in one pass over its squares, so that the getters only
 * return stored values.
 */
#include "match/board/WordSequence.h"

#include "match/board/BoardSquare.h"
#include "match/tiles/ActiveLetterTile.h"
#include "words/Letters.h"
#include "words/WordScore.h"

WordSequence::WordSequence(std::vector<Ref<BoardSquare>> positions) : m_positions(std::move(positions))
{
    WordScore score;
    for (const Ref<BoardSquare>& square : m_positions) {
        // Each position must have a tile; the board builds words from played squares and their
        // filled neighbours.
        const ActiveLetterTile& tile = *square->GetCurrentTile();
        m_word += Letters::ToText(tile.GetTile()->m_letter);
        score.AddTile(tile.GetScore(), square->GetLetterMultiplier(), square->GetWordMultiplier());
        m_isOnStartTile |= square->IsStartTile();
        m_usesExistingPlacedTiles |= !tile.IsPlayedForNextMove();
    }
    m_score = score.Get();
}
