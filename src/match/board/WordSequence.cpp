#include "match/board/WordSequence.h"

#include "match/board/BoardSquare.h"
#include "match/tiles/ActiveLetterTile.h"
#include "words/Letters.h"
#include "words/Points.h"

WordSequence::WordSequence(std::vector<Ref<BoardSquare>> positions) : m_positions(std::move(positions))
{
    int32_t wordMultiplier = 1;
    for (const Ref<BoardSquare>& square : m_positions) {
        const ActiveLetterTile& tile = *square->GetCurrentTile();
        m_word += Letters::ToText(tile.GetTile()->m_letter);
        m_score = Points::Sum(m_score, Points::Product(tile.GetScore(), square->GetLetterMultiplier()));
        wordMultiplier = Points::Product(wordMultiplier, square->GetWordMultiplier());
        m_isOnStartTile |= square->IsStartTile();
        m_usesExistingPlacedTiles |= !tile.IsPlayedForNextMove();
    }
    m_score = Points::Product(m_score, wordMultiplier);
}
