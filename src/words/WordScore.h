#pragma once

#include "words/Points.h"

// Calculates the score of a word, for the board as well as for the solver's moves.
class WordScore {
public:
    constexpr void AddTile(int32_t score, int32_t letterMultiplier, int32_t wordMultiplier)
    {
        m_letters = Points::Sum(m_letters, Points::Product(score, letterMultiplier));
        m_wordMultiplier = Points::Product(m_wordMultiplier, wordMultiplier);
    }
    constexpr int32_t Get() const { return Points::Product(m_letters, m_wordMultiplier); }

private:
    int32_t m_letters = 0;
    int32_t m_wordMultiplier = 1;
};
