/*
 * Checks that a word list gives each word's index in sorted order, and that a refused update
 * leaves the old words in place.
 */
#include "platform/log/Log.h"
#include "words/WordList.h"

#include <gtest/gtest.h>

TEST(WordList, FindsItsWordsAndNoOthers)
{
    WordList list(Language::sv);
    EXPECT_EQ(list.indexOf("A"), -1);
    for (int count = 1; count <= 5; ++count) { // the binary search depends on the size
        const std::vector<std::string> all = {"AB", "BÄR", "BO", "CE", "ÅR"};
        std::vector<std::string> words(all.begin(), all.begin() + count);
        // Sorts by bytes, which puts BO before BÄR, as Ä starts with a higher UTF-8 byte than O.
        std::sort(words.begin(), words.end());
        ASSERT_TRUE(list.UpdateWords(words));
        for (int i = 0; i < count; ++i)
            EXPECT_EQ(list.indexOf(words[i]), i);
        // ÖL sorts behind even ÅR, so the search also runs off the end.
        for (const char* word : {"", "A", "BÅR", "bo", "Z", "ÖL"})
            EXPECT_FALSE(list.ContainsWord(word)) << word;
    }
    EXPECT_EQ(list.GetLanguageString(), "sv");
}

TEST(WordList, RefusesWordsOutOfOrder)
{
    WordList list(Language::en);
    ASSERT_TRUE(list.UpdateWords({"CAT"}));
    Log::Capture log;
    // Two pairs are out of order, B A and D C, but only one message may be logged.
    EXPECT_FALSE(list.UpdateWords({"B", "A", "D", "C"}));
    EXPECT_EQ(log.Count("WordList invalid"), 1);
    EXPECT_TRUE(list.ContainsWord("CAT")) << "the refused words have replaced the old ones";
}
