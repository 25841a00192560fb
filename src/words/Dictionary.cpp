/*
 * Holds the letter graph and the solver's lists, and answers questions about words from the graph
 * alone. The solver's word list comes from the resources or from a file in the data folder, which
 * a background task writes if it isn't there. A load replaces the shared pointers and not the
 * objects behind them, so whoever still holds an old object can go on reading it.
 */
#include "words/Dictionary.h"

#include "platform/files/DataFolder.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/World.h"
#include "platform/tasks/TaskPool.h"
#include "words/Letters.h"
#include "words/Stopwatch.h"

#include <iterator>
#include <sstream>
#include <utility>

REGISTER_COMPONENT(Dictionary)

namespace {

std::shared_ptr<const LetterGraph> LoadLetterGraph(const std::string& path)
{
    if (const auto graph = Resources::Load(path)) return std::make_shared<LetterGraph>(graph->Bytes(), path);
    Debug::LogError("There is no letter graph " + path);
    return nullptr;
}

// Loads the words that players may lay, but that the game itself never uses.
std::shared_ptr<const Solver::UnsaidWords> LoadUnsaidWords(const std::string& path)
{
    const auto file = Resources::Load(path);
    if (!file) Debug::LogError("There is no list " + path);
    std::istringstream text(file ? std::string(file->Text()) : std::string());
    using Words = std::istream_iterator<std::string>;
    // Splits the text at white space. Without the file the text is empty, so the caller gets an
    // empty list and not null.
    return std::make_shared<Solver::UnsaidWords>(Words(text), Words());
}

} // namespace

void Dictionary::LoadDictionary(const std::string& name, bool loadSolverWordList)
{
    const std::string path = "Dictionaries/" + name;
    // The graph must come before the word list, because `LoadWordListCache` compares the number of
    // words in both.
    m_dawg = LoadLetterGraph(path);
    if (!loadSolverWordList) return;

    Debug::Log("Init cache");
    const Stopwatch watch;
    LoadWordListCache(path + "_cache");
    m_unsaidWords = LoadUnsaidWords(path + "_unsaid");
    Debug::Log("Loaded: " + std::to_string(m_wordListCache->size()) + " entries ");
    watch.Log();
}

// The path is that of a resource, or the absolute path of a file.
void Dictionary::LoadWordListCache(const std::string& path)
{
    // Starts with an empty list, so that the pointer isn't null if the resource is missing.
    m_wordListCache = std::make_shared<Solver::WordCandidates>();
    if (auto words = Resources::Load(path))
        m_wordListCache = std::make_shared<Solver::WordCandidates>(std::move(words), path);
    else
        Debug::LogError("There is no word list " + path);
    // The solver finds a word's index in the graph, and looks the word up in the list: they must hold the same words.
    if (m_dawg && m_wordListCache->size() != m_dawg->CountWords())
        Debug::LogError("The word list " + path + " doesn't hold the words of its letter graph");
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
    // Drops the previous list at once, so that it can't be used with the new language while the
    // new list is being created.
    m_wordListCache = std::make_shared<Solver::WordCandidates>();
    const std::string file = name + "_cache.bytes";
    const DataFolder folder(World::Current().DataFolder());
    const std::string path = folder.Path() / file;
    Debug::Log("Init cache" + path);
    if (folder.Has(file))
        LoadWordListCache(path);
    else
        GenerateDictionaryCacheFile(name, /*loadWhenDone=*/true);
}

void Dictionary::GenerateDictionaryCacheFile(const std::string& name, bool loadWhenDone)
{
    const DataFolder folder(World::Current().DataFolder());
    const std::string file = name + "_cache.bytes";
    // Loads nothing in this case, even if `loadWhenDone` is set. `LoadSolverDictionary` gets here
    // only after it has found no file.
    if (folder.Has(file)) return;
    const auto graph = LoadLetterGraph("Dictionaries/" + name); // not m_dawg, which may be of another language
    if (!m_dawg) m_dawg = graph; // until the first dictionary is loaded, the game uses this graph
    if (!graph) return;

    // Shared by the task and the sequence, so the flag lives until both have let go of it.
    const auto hasEnded = std::make_shared<std::atomic<bool>>(false);
    // The task works on its own copies and doesn't capture `this`: the members are changed only by
    // the sequence. It sets the flag last, when the file has been written, and also after a failed
    // write, since the sequence would otherwise wait forever.
    TaskPool::Current().Run([graph, folder, file, hasEnded] {
        const auto bytes = Solver::WordCandidates::Write(graph);
        if (!folder.Write(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
            Debug::LogError("Can't write the word list " + file);
        *hasEnded = true;
    });
    StartSequence(WaitForThreadEnd(hasEnded, folder.Path() / file, loadWhenDone));
}

// Takes its parameters by value, because a coroutine goes on after the call has returned, when
// references to the caller's temporaries would dangle.
Sequence Dictionary::WaitForThreadEnd(std::shared_ptr<const std::atomic<bool>> hasEnded, std::string path, bool load)
{
    const Stopwatch watch;
    co_await Until([hasEnded] { return hasEnded->load(); });
    watch.Log();
    if (load) LoadWordListCache(path);
}
