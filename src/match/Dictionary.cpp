/*
 * Looks up words and prefixes in a letter graph, and provides the solver with a word list.
 * LoadDictionary() takes both from the game's resources, the list only on request.
 * LoadSolverDictionary() uses a list in the data folder instead; if there is none, a task writes
 * it from the graph while a sequence waits to read it.
 */
#include "match/Dictionary.h"

#include "match/Letters.h"
#include "match/Stopwatch.h"
#include "platform/files/DataFolder.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/World.h"
#include "platform/tasks/TaskPool.h"

#include <utility>

namespace {

// Never returns null: a missing list is logged and replaced by an empty one, so callers can use
// the result unchecked.
std::shared_ptr<const Solver::WordCandidates> LoadWords(const std::string& path)
{
    if (auto words = Resources::Load(path)) return std::make_shared<Solver::WordCandidates>(std::move(words), path);
    Debug::LogError("There is no word list " + path);
    return std::make_shared<Solver::WordCandidates>();
}

} // namespace

void Dictionary::LoadDictionary(const std::string& name, bool loadSolverWordList)
{
    const std::string path = "Dictionaries/" + name;
    // Dropped first, so that after a failed load the lookups answer false instead of using the
    // previous graph.
    m_dawg = nullptr;
    if (const auto graph = Resources::Load(path))
        m_dawg = std::make_shared<LetterGraph>(graph->Bytes(), path);
    else
        Debug::LogError("There is no letter graph " + path);
    if (!loadSolverWordList) return;

    Debug::Log("Init cache");
    const Stopwatch watch;
    m_wordListCache = LoadWords(path + "_cache");
    Debug::Log("Loaded: " + std::to_string(m_wordListCache->size()) + " entries ");
    watch.Log();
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

void Dictionary::LoadSolverDictionary(const std::string& name)
{
    // Stays empty until the file is read, which may have to be made first; the words of an earlier
    // list aren't used meanwhile.
    m_wordListCache = std::make_shared<Solver::WordCandidates>();
    const std::string file = name + "_cache.bytes";
    const DataFolder folder(World::Current().DataFolder());
    Debug::Log("Init cache" + (folder.Path() / file).string());
    if (folder.Has(file))
        ReadWordListCache(file);
    else
        GenerateDictionaryCacheFile(name, true);
}

void Dictionary::GenerateDictionaryCacheFile(const std::string& name, bool loadWhenMade)
{
    const DataFolder folder(World::Current().DataFolder());
    const std::string file = name + "_cache.bytes";
    // An existing file isn't read here, whatever `loadWhenMade` says; LoadSolverDictionary() does
    // that itself.
    if (folder.Has(file)) return;
    if (!m_dawg) LoadDictionary(name, false);
    if (!m_dawg) return;

    // Shared by the task and the sequence, so it lasts until both are done with it.
    const auto hasEnded = std::make_shared<std::atomic<bool>>(false);
    // The task holds its own share of the graph and doesn't use `this`, so `m_dawg` can be
    // replaced while it runs.
    TaskPool::Current().Run([graph = m_dawg, folder, file, hasEnded] {
        const auto bytes = Solver::WordCandidates::Write(graph);
        if (!folder.Write(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
            Debug::LogError("Can't write the word list " + file);
        *hasEnded = true;
    });
    StartSequence(WaitForThreadEnd(hasEnded, file, loadWhenMade));
}

// Takes its arguments by value, because the coroutine goes on after its caller has returned.
Sequence Dictionary::WaitForThreadEnd(std::shared_ptr<const std::atomic<bool>> hasEnded, std::string file, bool load)
{
    const Stopwatch watch;
    co_await Until([hasEnded] { return hasEnded->load(); });
    watch.Log();
    if (load) ReadWordListCache(file);
}

void Dictionary::ReadWordListCache(const std::string& file)
{
    // The whole path, which is taken as it is.
    m_wordListCache = LoadWords((World::Current().DataFolder() / file).string());
}
