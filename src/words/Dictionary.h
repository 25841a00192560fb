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
    // Reads the letter graph, and for the solver the lists of its words and of those that it leaves to the players.
    // Without the graph there are no words.
    void LoadDictionary(const std::string& name, bool loadSolverWordList);

    // Ignores case.
    bool ContainsWord(std::string_view word) const;
    // Takes the letters as they are, so they must be upper case.
    bool ContainsWord(std::span<const uint8_t> letters) const;
    bool ContainsPrefix(std::string_view prefix) const;

    // Callers may keep these and read them on other threads: a new load creates new ones. Null before the first load.
    std::shared_ptr<const LetterGraph> GetLetterGraph() const { return m_dawg; }
    std::shared_ptr<const Solver::WordCandidates> GetWordListCache() const { return m_wordListCache; }
    std::shared_ptr<const Solver::UnsaidWords> GetUnsaidWords() const { return m_unsaidWords; }

    // The solver's list can also be made on the device, from the letter graph; it's kept in the app's data folder.
    // Loads that list, which is empty until it has been made.
    void LoadSolverDictionary(const std::string& name);
    // Makes it in the background, unless there is one.
    void GenerateDictionaryCacheFile(const std::string& name, bool loadWhenMade);

private:
    // `path`: of a resource, or the whole path of a file.
    void LoadWordListCache(const std::string& path);
    Sequence WaitForThreadEnd(std::shared_ptr<const std::atomic<bool>> hasEnded, std::string path, bool load);

    std::shared_ptr<const LetterGraph> m_dawg;
    std::shared_ptr<const Solver::WordCandidates> m_wordListCache;
    std::shared_ptr<const Solver::UnsaidWords> m_unsaidWords;
    PUBLISH(Dictionary, Component)
};
