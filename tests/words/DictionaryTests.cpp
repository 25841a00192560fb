/*
 * Checks how dictionaries are loaded and searched, how the solver gets its word list, and which
 * bits stand for the letters of a word. The fixture redirects the resources to a temporary folder,
 * into which the tests write graph and list files built by `WordData`. A list is either read
 * together with its graph or, if its file is missing, created while the world runs and then saved
 * for the next load. The test with damaged files bypasses the dictionary and reads both formats
 * directly, and the masks are tested without any files.
 */
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "tests/support/WordData.h"
#include "words/Dictionary.h"
#include "words/WordIterator.h"
#include "words/solver/WordMaskUtil.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

namespace {

// Keeps the case of the text. Lookups by bytes thus differ from those by text, which accept lower
// case too.
std::vector<uint8_t> Bytes(std::string_view text) { return Letters::FromText(text); }

// Reads dictionaries from a folder of its own, into which the tests write them.
class DictionaryTest : public testing::Test {
protected:
    // Members are initialised before the body runs, so the old folder is saved before `SetFolder`
    // replaces it.
    DictionaryTest() : m_previous(Resources::Folder())
    {
        // The process id keeps test processes that run at the same time out of each other's files.
        m_folder = std::filesystem::temp_directory_path() / ("words" + std::to_string(getpid()));
        std::filesystem::create_directories(m_folder / "Dictionaries");
        std::filesystem::create_directories(m_folder / "FreqList");
        Resources::SetFolder(m_folder);
    }
    ~DictionaryTest() override
    {
        // The old folder is restored first, so that the resources don't point to a folder that has
        // been removed.
        Resources::SetFolder(m_previous);
        std::filesystem::remove_all(m_folder);
    }

    void Write(const std::string& path, const std::string& bytes)
    {
        // Binary mode keeps the bytes free of line-ending conversion, and the temporary stream
        // closes the file at the end of this statement, so it can be loaded right away.
        std::ofstream(m_folder / path, std::ios::binary) << bytes;
    }

    static constexpr bool WithSolver = true; // for `LoadDictionary`
    static constexpr bool WithoutSolver = false;

    std::filesystem::path m_folder;
    // The dictionary below is created in this world, so the world must be declared before it.
    World m_world;
    Dictionary& m_dictionary = SceneObject::Create("dictionary").AddComponent<Dictionary>();

private:
    std::filesystem::path m_previous;
};

} // namespace

TEST_F(DictionaryTest, FindsWordsAndPrefixes)
{
    const WordData data({"CAT", "CATS", "DOG", "ÄPPLE", "SÅ"});
    Write("Dictionaries/tiny", data.graphFile);
    m_dictionary.LoadDictionary("tiny", WithoutSolver);
    // Without the solver there is no list at all, whereas a list that can't be found is an empty
    // one, as the next test shows.
    EXPECT_EQ(m_dictionary.GetWordListCache(), nullptr);

    for (const char* word : {"CAT", "cat", "Cats", "DOG", "Äpple", "så"})
        EXPECT_TRUE(m_dictionary.ContainsWord(word)) << word;
    // Among these are the start of a word, words with a letter too many, "APPLE", which must not
    // match "ÄPPLE", and characters outside the alphabet.
    for (const char* word : {"", "CA", "CATX", "CATSX", "DOT", "APPLE", "Sα", "S?", "狗"})
        EXPECT_FALSE(m_dictionary.ContainsWord(word)) << word;
    // A whole word such as "CATS" counts as a prefix of itself, but the empty text below doesn't
    // count as one.
    for (const char* prefix : {"C", "ca", "CATS", "äp"})
        EXPECT_TRUE(m_dictionary.ContainsPrefix(prefix)) << prefix;
    for (const char* prefix : {"", "AT", "CATSX"})
        EXPECT_FALSE(m_dictionary.ContainsPrefix(prefix)) << prefix;

    EXPECT_TRUE(m_dictionary.ContainsWord(Bytes("CAT")));
    EXPECT_FALSE(m_dictionary.ContainsWord(Bytes("cat"))) << "lower-case bytes were accepted";
}

TEST_F(DictionaryTest, SolverListHasTheWordsOfTheGraphInItsOrder)
{
    const WordData data({"CAT", "CATS", "CAR", "DOG", "A", "ÅÄ"});
    Write("Dictionaries/tiny", data.graphFile);
    Write("Dictionaries/tiny_cache", data.listFile);
    Log::Capture log;
    m_dictionary.LoadDictionary("tiny", WithSolver);
    EXPECT_TRUE(log.Contains("Loaded: 6 entries "));

    // This list is held beyond the next load, to show that loading puts a new list in place and
    // leaves the old one alone.
    const auto list = m_dictionary.GetWordListCache();
    std::vector<std::string> words;
    for (size_t i = 0; i < list->size(); ++i)
        words.push_back((*list)[i].Word());
    // A word comes after the longer words that begin with it.
    EXPECT_EQ(words, (std::vector<std::string>{"A", "CAR", "CATS", "CAT", "DOG", "ÅÄ"}));
    EXPECT_EQ((*list)[5].Mask(), int64_t(1) << 26 | int64_t(1) << 27); // the bits of Å and Ä

    // A failed load must not leave the previous words in use: both the graph and the list are
    // empty afterwards.
    m_dictionary.LoadDictionary("missing", WithSolver);
    EXPECT_FALSE(m_dictionary.ContainsWord("CAT"));
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 0u);
    EXPECT_EQ(list->size(), 6u) << "the old list has changed, though it may still be in use";
    EXPECT_TRUE(log.Contains("Dictionaries/missing_cache"));
}

TEST_F(DictionaryTest, CreatesTheSolverListOnTheDevice)
{
    const WordData data({"CAT", "CATS", "DOG"});
    Write("Dictionaries/tiny", data.graphFile);
    m_dictionary.LoadSolverDictionary("tiny");
    // No list file exists yet, so the list is empty at first and gets its three words only while
    // the world runs.
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 0u);
    ASSERT_TRUE(m_world.RunUntil([&] { return m_dictionary.GetWordListCache()->size() == 3; }, 1));

    std::ifstream file(m_world.DataFolder() / "tiny_cache.bytes", std::ios::binary);
    // The saved file must equal, byte for byte, the one that `WordData` builds from the same
    // words.
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), data.listFile);
    m_dictionary.LoadSolverDictionary("tiny");
    // The world hasn't run since the load, so the words can only have come from the saved file.
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 3u) << "the list wasn't read from the file that exists now";

    Write("Dictionaries/other", WordData({"KATT", "HUND"}).graphFile);
    m_dictionary.LoadSolverDictionary("other");
    // If the three old words were still there, this wait would end at once and the check below
    // would find "CATS" instead of "HUND".
    ASSERT_TRUE(m_world.RunUntil([&] { return m_dictionary.GetWordListCache()->size() > 0; }, 1));
    EXPECT_EQ((*m_dictionary.GetWordListCache())[0].Word(), "HUND")
        << "the list has the words of the dictionary that was loaded before";
}

// Reads files that are cut at every length, and files with random faults. The sanitizers notice any read outside the
// bytes.
TEST_F(DictionaryTest, DamagedFilesAreReadWithinTheirBytes)
{
    const WordData data({"CAT", "CATS", "CAR", "DOG", "DOGMA", "ÄPPLE"});
    // Reads all words of both files, and returns how many the list has.
    const auto read = [](const std::string& graphFile, const std::string& listFile) {
        // A copy without spare bytes behind its end, so that the sanitizers notice a read there.
        const std::vector<char> graphBytes(graphFile.begin(), graphFile.end());
        const auto graph = std::make_shared<LetterGraph>(std::as_bytes(std::span(graphBytes)), "tiny");
        // The results don't matter here or in the loops below; what counts is that the bytes are
        // read.
        graph->ContainsWord(Bytes("DOGMA"));
        // The loop has no limit of its own, so the iterator must come to an end even if a damaged
        // graph leads back to itself.
        for (WordIterator words(graph); words.HasNext();)
            words.Next();
        const Solver::WordCandidates list(std::make_shared<ResourceOfTest>(listFile), "tiny_cache");
        for (size_t i = 0; i < list.size(); ++i)
            list[i].Word();
        return list.size();
    };

    Log::Capture log;
    // The sizes run from 0 to one byte less than the whole file, so each cut must be logged
    // exactly once for the count below to fit.
    for (size_t size = 0; size < data.graphFile.size(); ++size)
        read(data.graphFile.substr(0, size), "");
    EXPECT_EQ(log.Count("letter graph tiny"), static_cast<int>(data.graphFile.size())) << "not every cut was logged";
    // A missing last byte costs only the last word, so 5 of the 6 remain.
    EXPECT_EQ(read("", data.listFile.substr(0, data.listFile.size() - 1)), data.words.size() - 1);
    EXPECT_TRUE(log.Contains("word list tiny_cache"));

    // The default seed gives the same faults in each run, so a failure can be repeated.
    std::minstd_rand random;
    for (int i = 0; i < 2000; ++i) {
        auto graphFile = data.graphFile;
        auto listFile = data.listFile;
        // One byte is replaced in each file, so most of the structure stays intact and the reading
        // gets further than with random bytes throughout.
        graphFile[random() % graphFile.size()] = static_cast<char>(random());
        listFile[random() % listFile.size()] = static_cast<char>(random());
        read(graphFile, listFile);
    }
}

TEST(WordMaskUtil, GivesEveryLetterItsBit)
{
    const auto mask = [](std::string_view text) { return Solver::WordMaskUtil::CreateMaskFromByteArray(Bytes(text)); };
    const auto bits = [](std::initializer_list<int> bits) {
        int64_t mask = 0;
        // The cast comes before the shift, as bits such as 51 don't fit into an `int`.
        for (const int bit : bits)
            mask |= int64_t(1) << bit;
        return mask;
    };
    EXPECT_EQ(mask(""), 0);
    // A mask tells which letters occur but not how often: the second A sets bit 0 again.
    EXPECT_EQ(mask("AAB"), bits({0, 1}));
    EXPECT_EQ(mask("AÄ"), bits({0, 27}));
    EXPECT_EQ(mask("Ö"), bits({28}));
    // These three share one bit, so a mask alone can't tell them apart.
    for (const char* letter : {"Å", "Ñ", "Ü"})
        EXPECT_EQ(mask(letter), bits({26})) << letter;
    // No dictionary has words with the characters below. Their masks only have to be as in existing word lists.
    EXPECT_EQ(mask("cat"), bits({34, 32, 51}));
    // The bit is the distance of the character code from A, which is 65, modulo 64. É is 201 in
    // Latin-1, and 136 modulo 64 is 8; the question mark is 63, and -2 becomes 62.
    EXPECT_EQ(mask("É"), bits({8}));
    EXPECT_EQ(mask("?"), bits({62}));
}
