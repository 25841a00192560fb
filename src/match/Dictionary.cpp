#include "match/Dictionary.h"

#include "match/Letters.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <chrono>

void Dictionary::LoadDictionary(const std::string& name, bool loadSolverWordList)
{
    const std::string path = "Dictionaries/" + name;
    m_dawg = nullptr;
    if (const auto graph = Resources::Load(path))
        m_dawg = std::make_shared<LetterGraph>(graph->Bytes(), path);
    else
        Debug::LogError("There is no letter graph " + path);
    if (!loadSolverWordList) return;

    Debug::Log("Init cache");
    const auto start = std::chrono::steady_clock::now();
    if (auto words = Resources::Load(path + "_cache")) {
        m_wordListCache = std::make_shared<Solver::WordCandidates>(std::move(words), path + "_cache");
    } else {
        Debug::LogError("There is no word list " + path + "_cache");
        m_wordListCache = std::make_shared<Solver::WordCandidates>();
    }
    const std::chrono::duration<double, std::milli> elapsed = std::chrono::steady_clock::now() - start;
    Debug::Log("Loaded: " + std::to_string(m_wordListCache->size()) + " entries ");
    Debug::Log("Time taken: " + std::to_string(elapsed.count()) + " ms");
}

bool Dictionary::ContainsWord(std::string_view word) const { return ContainsWord(Letters::UpperFromText(word)); }

bool Dictionary::ContainsWord(std::span<const uint8_t> letters) const
{
    return m_dawg && m_dawg->ContainsWord(letters);
}

bool Dictionary::ContainsPrefix(std::string_view prefix) const
{
    return m_dawg && m_dawg->ContainsPrefix(Letters::UpperFromText(prefix));
}
