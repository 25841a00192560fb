#pragma once

#include <cstdint>
#include <string>
#include <utility>

// The score of a move, or that it breaks the rules.
class MoveResultSimple {
public:
    MoveResultSimple(bool isValid, int32_t score) : m_score(score), m_isValid(isValid) {}
    MoveResultSimple(bool isValid, int32_t score, std::string primaryWord)
        : m_score(score), m_isValid(isValid), m_primaryWord(std::move(primaryWord))
    {
    }

    int32_t GetScore() const { return m_score; }
    void SetScore(int32_t score) { m_score = score; }
    bool IsValid() const { return m_isValid; }
    void SetIsValid(bool isValid) { m_isValid = isValid; }
    // The move's main word; empty for an invalid move.
    const std::string& GetWord() const { return m_primaryWord; }
    void SetWord(std::string word) { m_primaryWord = std::move(word); }

protected:
    int32_t m_score = 0;
    bool m_isValid = false;
    std::string m_primaryWord;
};
