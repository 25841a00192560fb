#pragma once

#include "match/LetterGraph.h"
#include "match/solver/WordCandidates.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// The words of the match's language.
class Dictionary {
public:
    // Reads the letter graph, and for the solver the list of its words. Without the graph there are no words.
    void LoadDictionary(const std::string& name, bool loadSolverWordList);

    // In any case.
    bool ContainsWord(std::string_view word) const;
    // As they are: words are upper case.
    bool ContainsWord(std::span<const uint8_t> letters) const;
    bool ContainsPrefix(std::string_view prefix) const;

    // Both may be kept and read by other threads; a new load makes new ones. None before the first.
    std::shared_ptr<const LetterGraph> GetLetterGraph() const { return m_dawg; }
    std::shared_ptr<const Solver::WordCandidates> GetWordListCache() const { return m_wordListCache; }

private:
    std::shared_ptr<const LetterGraph> m_dawg;
    std::shared_ptr<const Solver::WordCandidates> m_wordListCache;
};
