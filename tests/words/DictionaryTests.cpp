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

std::vector<uint8_t> Bytes(std::string_view text) { return Letters::FromText(text); }

// A folder of resources of the test's own, with the words of one dictionary, "tiny".
class DictionaryTest : public testing::Test {
protected:
    DictionaryTest() : m_previous(Resources::Folder())
    {
        m_folder = std::filesystem::temp_directory_path() / ("words" + std::to_string(getpid()));
        std::filesystem::create_directories(m_folder / "Dictionaries");
        std::filesystem::create_directories(m_folder / "FreqList");
        Resources::SetFolder(m_folder);
    }
    ~DictionaryTest() override
    {
        Resources::SetFolder(m_previous);
        std::filesystem::remove_all(m_folder);
    }

    void Write(const std::string& path, const std::string& bytes)
    {
        std::ofstream(m_folder / path, std::ios::binary) << bytes;
    }

    std::filesystem::path m_folder;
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
    m_dictionary.LoadDictionary("tiny", false);
    EXPECT_EQ(m_dictionary.GetWordListCache(), nullptr);

    for (const char* word : {"CAT", "cat", "Cats", "DOG", "Äpple", "så"})
        EXPECT_TRUE(m_dictionary.ContainsWord(word)) << word;
    for (const char* word : {"", "CA", "CATX", "CATSX", "DOT", "APPLE", "Sα", "S?", "狗"})
        EXPECT_FALSE(m_dictionary.ContainsWord(word)) << word;
    for (const char* prefix : {"C", "ca", "CATS", "äp"})
        EXPECT_TRUE(m_dictionary.ContainsPrefix(prefix)) << prefix;
    for (const char* prefix : {"", "AT", "CATSX"})
        EXPECT_FALSE(m_dictionary.ContainsPrefix(prefix)) << prefix;

    EXPECT_TRUE(m_dictionary.ContainsWord(Bytes("CAT")));
    EXPECT_FALSE(m_dictionary.ContainsWord(Bytes("cat"))) << "bytes are taken as they are";
}

TEST_F(DictionaryTest, ListHoldsTheGraphsWordsInItsOrder)
{
    const WordData data({"CAT", "CATS", "CAR", "DOG", "A", "ÅÄ"});
    Write("Dictionaries/tiny", data.graphFile);
    Write("Dictionaries/tiny_cache", data.listFile);
    Log::Capture log;
    m_dictionary.LoadDictionary("tiny", true);
    EXPECT_TRUE(log.Contains("Loaded: 6 entries "));

    const auto list = m_dictionary.GetWordListCache();
    std::vector<std::string> words;
    for (size_t i = 0; i < list->size(); ++i)
        words.push_back((*list)[i].Word());
    EXPECT_EQ(words, (std::vector<std::string>{"A", "CAR", "CATS", "CAT", "DOG", "ÅÄ"}));
    EXPECT_EQ((*list)[5].Mask(), int64_t(1) << 26 | int64_t(1) << 27);

    m_dictionary.LoadDictionary("missing", true);
    EXPECT_FALSE(m_dictionary.ContainsWord("CAT"));
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 0u);
    EXPECT_EQ(list->size(), 6u) << "whoever holds the old list keeps it";
    EXPECT_TRUE(log.Contains("Dictionaries/missing_cache"));
}

TEST_F(DictionaryTest, MakesTheSolversListOnTheDevice)
{
    const WordData data({"CAT", "CATS", "DOG"});
    Write("Dictionaries/tiny", data.graphFile);
    m_dictionary.LoadSolverDictionary("tiny");
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 0u);
    ASSERT_TRUE(m_world.RunUntil([&] { return m_dictionary.GetWordListCache()->size() == 3; }, 1));

    std::ifstream file(m_world.DataFolder() / "tiny_cache.bytes", std::ios::binary);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), data.listFile);
    m_dictionary.LoadSolverDictionary("tiny");
    EXPECT_EQ(m_dictionary.GetWordListCache()->size(), 3u) << "found at once the second time";

    Write("Dictionaries/other", WordData({"KATT", "HUND"}).graphFile);
    m_dictionary.LoadSolverDictionary("other");
    ASSERT_TRUE(m_world.RunUntil([&] { return m_dictionary.GetWordListCache()->size() > 0; }, 1));
    EXPECT_EQ((*m_dictionary.GetWordListCache())[0].Word(), "HUND") << "not the words of the graph in use";
}

// Every cut and many random faults: the sanitizers see any read outside the bytes.
TEST_F(DictionaryTest, DamagedFilesAreReadWithinTheirBytes)
{
    const WordData data({"CAT", "CATS", "CAR", "DOG", "DOGMA", "ÄPPLE"});
    const auto read = [](const std::string& graphFile, const std::string& listFile) {
        // Copies of exactly that size.
        const std::vector<char> graphBytes(graphFile.begin(), graphFile.end());
        const auto graph = std::make_shared<LetterGraph>(std::as_bytes(std::span(graphBytes)), "tiny");
        graph->ContainsWord(Bytes("DOGMA"));
        for (WordIterator words(graph); words.HasNext();)
            words.Next();
        const Solver::WordCandidates list(std::make_shared<ResourceOfTest>(listFile), "tiny_cache");
        for (size_t i = 0; i < list.size(); ++i)
            list[i].Word();
        return list.size();
    };

    Log::Capture log;
    for (size_t size = 0; size < data.graphFile.size(); ++size)
        read(data.graphFile.substr(0, size), "");
    EXPECT_EQ(log.Count("letter graph tiny"), static_cast<int>(data.graphFile.size()));
    EXPECT_EQ(read("", data.listFile.substr(0, data.listFile.size() - 1)), data.words.size() - 1);
    EXPECT_TRUE(log.Contains("word list tiny_cache"));

    std::minstd_rand random;
    for (int i = 0; i < 2000; ++i) {
        auto graphFile = data.graphFile;
        auto listFile = data.listFile;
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
        for (const int bit : bits)
            mask |= int64_t(1) << bit;
        return mask;
    };
    EXPECT_EQ(mask(""), 0);
    EXPECT_EQ(mask("AAB"), 3);
    EXPECT_EQ(mask("AÄ"), bits({0, 27}));
    EXPECT_EQ(mask("Ö"), bits({28}));
    for (const char* letter : {"Å", "Ñ", "Ü"})
        EXPECT_EQ(mask(letter), bits({26})) << letter;
    EXPECT_EQ(mask("cat"), bits({34, 32, 51}));
    EXPECT_EQ(mask("É"), bits({8}));
    EXPECT_EQ(mask("?"), bits({62}));
}
