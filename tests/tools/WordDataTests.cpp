/*
 * Holds the word data of six languages against a table of samples, with one test for each row. A
 * test loads the dictionary with its letter graph, the solver's list and the unsaid words, then
 * asks for words that must be there or must be missing and compares the parts with one another.
 * The fixture points the shared resource folder at other word lists before the test body loads
 * anything, and puts it back afterwards. A walk through the whole letter graph checks that looking
 * up a letter leads to the same node as reading the nodes in turn.
 */
#include "platform/files/Resources.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "words/Dictionary.h"
#include "words/WordList.h"

#include <gtest/gtest.h>

#include <iterator>
#include <sstream>
#include <vector>

namespace {

// The three texts hold words in capitals with spaces between them, which `Split` takes apart.
struct Sample {
    Language language;
    int words;             // in the dictionary with words of up to 15 letters
    int commonWords;       // in the list of common words
    const char* contained; // in the dictionary, and the game itself may lay them
    const char* names;     // not in the dictionary
    const char* unsaid;    // in the dictionary, but the game itself never lays them
};

// The packages with the word lists change a little from release to release.
constexpr double Tolerance = 0.02; // of the numbers of words

// The words are spelled as the dictionary has to hold them. French, Italian and Spanish ones have
// lost their accents (ETE, PIU, COMIA), but Spanish keeps its Ñ. Swedish and German keep Ä and Ö,
// and the German ß is SS, as in GRÖSSER.
const Sample samples[] = {
    {Language::en, 248592, 29812,
     "HOUSES CHILDREN WENT RUNNING BETTER MICE WRITTEN BOXES HAPPIEST SWAM KNIVES TRIED COLOURS FLYING "
     "WOMEN TAUGHT LEAVES BIGGER STUDIES CAFE CRANIA INTRO",
     "LONDON MICHAEL MICROSOFT GERMANY NORWAY NASA SHAKESPEARE THAMES KM FBI TASWEGIAN",
     "RAPE CRAP CRAPPY FUCKS ASSHOLE BULLSHIT CISSY"},
    {Language::sv, 660128, 36781,
     "HUSEN BARNEN SPRINGER KÖPTE FLICKORNAS ÄPPLEN SKREV BÖCKER STÖRRE BÄSTA GICK ÖRON FÖTTER MÖSSAN "
     "SIMMADE ÄTIT VACKRAST IDE KAFEER ÄLSKAR",
     "STOCKHOLM SVERIGE ANDERS VOLVO GÖTEBORG VÄTTERN EU KM SAAB LINDGREN", "KUKEN FITTA VÅLDTA HORA"},
    {Language::fr, 403315, 33187,
     "MAISONS CHEVAUX MANGEONS FINISSAIT YEUX BELLES ECRIT GARCONS ALLE ETE COEURS POURRAIT GRANDES VENUES "
     "OEUFS FRANCAIS LIRONS NAIVE SOEUR FENETRES",
     "BRUXELLES FRANCOIS RENAULT BRETAGNE MARSEILLE SNCF TOULOUSE KM LOIRE BELGIQUE", "MERDE PUTE VIOLER ENCULE"},
    {Language::de, 595150, 40981,
     "HÄUSER KINDER GING GELAUFEN GRÖSSER BÜCHER SCHÖNSTE FÜSSE ÄPFEL SCHRIEB ISST MÜTTER STRASSEN HUNDE "
     "GEKAUFT BESSER BÄUME GRÜNEN MÄDCHEN HEISST SENSE MANGO RADWEG HUMMELN",
     "BERLIN FRANKREICH GOETHE SIEMENS MÜNCHEN DONAU HAMBURG USA KM HEIDELBERG",
     "SCHEISSE FICKEN ARSCH NEGER KIFFEN POPPEN"},
    {Language::it, 622185, 43571,
     "CASE BAMBINI ANDAVA MANGIATO PIU BELLA LIBRI SCRIVONO CITTA VADO UOMINI AMICHE PERCHE VERRA DITA "
     "MIGLIORE FARLO DIMMI UOVA FELICI",
     "ROMA MILANO GIUSEPPE FIAT SICILIA GARIBALDI RAI KM NAPOLI FRANCIA NIETZSCHE SUPERMAN",
     "CAZZO STUPRO MERDA PUTTANA"},
    {Language::es, 615803, 37009,
     "CASAS NIÑOS COMIA HABLAMOS MEJORES ARBOLES ESCRIBIO AÑOS LUCES FUIMOS PEQUEÑA CORAZONES DICE MANOS "
     "VERGUENZA LEYENDO PINGUINOS ROJAS DAME CAMIONES CILANTRO QUERES VENI",
     "MADRID ESPAÑA MIGUEL BARCELONA CERVANTES RENFE ONU KM PERU SEVILLA", "PUTA MIERDA VIOLAR MARICON HIDEPUTA"},
};

class WordDataTest : public testing::TestWithParam<Sample> {
protected:
    // Reads the dictionaries with words of up to 15 letters; the game's own stop at 9.
    WordDataTest() : m_gameFolder(Resources::Folder())
    {
        // The initializer has already stored the game's folder, as it runs before this body. The
        // other folder lies beside it.
        Resources::SetFolder(m_gameFolder.parent_path() / "long_words");
    }
    // Also runs when an ASSERT has ended the test early, so the next test finds the game's folder
    // again.
    ~WordDataTest() override { Resources::SetFolder(m_gameFolder); }

    std::filesystem::path m_gameFolder; // with the resources of the game
};

std::vector<std::string> Split(const char* text)
{
    std::istringstream stream(text);
    // The `{}` is an iterator made without a stream, which marks the end. An empty text gives an
    // empty vector.
    return {std::istream_iterator<std::string>(stream), {}};
}

// Counts the nodes that `LetterGraph::Follow` doesn't find by their letter.
int CountNodesNotFound(const LetterGraph& graph)
{
    // Goes through the graph with a stack instead of recursion. A node can have several parents:
    // its children are visited only once, but it is looked up from each parent that leads to it.
    int notFound = 0;
    std::vector<uint32_t> parents{graph.Start()};
    std::vector<bool> isVisited(LetterGraph::ChildIndexMask + 1); // by node; the largest index is `ChildIndexMask`
    while (!parents.empty()) {
        const uint32_t parent = parents.back();
        // The offset is the index of the first child, or 0 if there is none. Its siblings have the
        // indexes behind it, up to the one that `isEndList` marks.
        parents.pop_back();
        // Visits the parent's children.
        for (uint32_t node = graph.getOffset(parent); node != 0; node = graph.isEndList(node) ? 0 : node + 1) {
            // If two siblings had the same letter, `Follow` could return only one of them, and the
            // other would be counted here.
            notFound += graph.Follow(parent, LetterSet(graph.readChar(node))) != node;
            if (!isVisited[node]) parents.push_back(node);
            isVisited[node] = true;
        }
    }
    return notFound;
}

} // namespace

TEST_P(WordDataTest, HoldsTheLanguagesWordsAndNoNames)
{
    // Binds by position, so the names must keep the order of the fields in `Sample`.
    const auto& [language, words, commonWords, contained, names, unsaid] = GetParam();
    const std::string name(NameOf(language));
    World world;
    auto& dictionary = SceneObject::Create("dictionary").AddComponent<Dictionary>();
    dictionary.LoadDictionary(name, /*loadSolverWordList=*/true);
    // Has to end the test, as the lines below dereference the graph.
    ASSERT_TRUE(dictionary.GetLetterGraph()) << "the build has made no words: build/words/log says why";

    for (const auto& word : Split(contained))
        EXPECT_TRUE(dictionary.ContainsWord(word)) << "the dictionary lacks " << word;
    for (const auto& word : Split(names))
        EXPECT_FALSE(dictionary.ContainsWord(word)) << "the dictionary has the name " << word;
    // For English, 2% of 248,592 is about 4,972, so 243,621 to 253,563 words pass.
    EXPECT_NEAR(dictionary.GetLetterGraph()->CountWords(), words, words * Tolerance);
    // No tolerance here: both come from the same loaded data and have to agree exactly.
    EXPECT_EQ(dictionary.GetWordListCache()->size(), dictionary.GetLetterGraph()->CountWords())
        << "the solver's list has other words than the letter graph";
    EXPECT_EQ(CountNodesNotFound(*dictionary.GetLetterGraph()), 0) << "letters can't be found in the graph";

    for (const auto& word : Split(unsaid))
        EXPECT_TRUE(dictionary.ContainsWord(word) && dictionary.GetUnsaidWords()->contains(word))
            << word << " isn't a word that players may lay and the game never does";
    for (const auto& word : Split(contained))
        EXPECT_FALSE(dictionary.GetUnsaidWords()->contains(word)) << "the game never lays " << word;

    const WordList common = WordList::Load(language, name);
    EXPECT_NEAR(common.GetWords().size(), commonWords, commonWords * Tolerance);
    // The ASSERT stops at the first missing word, so a wrong list doesn't report thousands of
    // them.
    for (const auto& word : common.GetWords())
        ASSERT_TRUE(dictionary.ContainsWord(word)) << "the dictionary lacks the common word " << word;
}

// The language's name becomes the end of the test's name, so it must be unique and made of
// letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Languages, WordDataTest, testing::ValuesIn(samples),
                         [](const auto& info) { return std::string(NameOf(info.param.language)); });
