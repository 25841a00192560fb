#pragma once

#include "platform/objects/Component.h"
#include "words/LetterGraph.h"
#include "words/solver/UnsaidWords.h"
#include "words/solver/WordCandidates.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// The words of the match's language.
class Dictionary : public Component {
public:
    // Loads the letter graph and, if the solver is needed, its lists: `WordCandidates` and `UnsaidWords`. Without the
    // graph, the dictionary is empty.
    void LoadDictionary(const std::string& name, bool loadSolverWordList);

    // Ignores case.
    bool ContainsWord(std::string_view word) const;
    // The letters must be upper case.
    bool ContainsWord(std::span<const uint8_t> letters) const;
    // Whether any word begins with `prefix`. Ignores case.
    bool ContainsPrefix(std::string_view prefix) const;

    // Callers may keep these objects and read them on other threads: each load creates new ones. Null before the first
    // load.
    std::shared_ptr<const LetterGraph> GetLetterGraph() const { return m_dawg; }
    std::shared_ptr<const Solver::WordCandidates> GetWordListCache() const { return m_wordListCache; }
    std::shared_ptr<const Solver::UnsaidWords> GetUnsaidWords() const { return m_unsaidWords; }

    // Loads the solver's word list from the app's data folder. If it isn't there, creates it in the background from the
    // letter graph, and leaves the list empty until then.
    void LoadSolverDictionary(const std::string& name);
    // Creates the file of the solver's word list in the background, unless it exists. If no dictionary was loaded yet,
    // also uses the letter graph with this name from now on.
    void GenerateDictionaryCacheFile(const std::string& name, bool loadWhenDone);

private:
    void LoadWordListCache(const std::string& path);
    Sequence WaitForThreadEnd(std::shared_ptr<const std::atomic<bool>> hasEnded, std::string path, bool load);

    std::shared_ptr<const LetterGraph> m_dawg; // "directed acyclic word graph"
    std::shared_ptr<const Solver::WordCandidates> m_wordListCache;
    std::shared_ptr<const Solver::UnsaidWords> m_unsaidWords;
    PUBLISH(Dictionary, Component)
};
