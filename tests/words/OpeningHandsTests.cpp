#include "platform/objects/World.h"
#include "words/BoardLanguageSettings.h"
#include "words/Letters.h"
#include "words/TWRandom.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>

namespace {

constexpr int Matches = 40'000; // so many that chance changes the shares by far less than `Tolerance`
constexpr double Tolerance = 0.015;
constexpr size_t HandSize = 7;

// The shares of the opening hands with five vowels or more, and of those with a letter three times or more.
struct Shares {
    double manyVowels = 0;
    double triples = 0;

    void Count(const std::u16string& bag, const std::u16string& vowels)
    {
        for (const size_t start : {size_t{0}, HandSize}) { // one hand for each player
            const std::u16string hand = bag.substr(start, HandSize);
            const auto isVowel = [&](char16_t letter) { return vowels.find(letter) != vowels.npos; };
            manyVowels += (std::ranges::count_if(hand, isVowel) >= 5) / (2.0 * Matches);
            triples +=
                std::ranges::any_of(hand, [&](char16_t letter) { return std::ranges::count(hand, letter) >= 3; }) /
                (2.0 * Matches);
        }
    }
};

} // namespace

// `TWRandom::Shuffle` deals the first letters of a language's table more often than others. The order of the table has
// to make up for that.
TEST(OpeningHands, AreAsMixedAsThoseOfAFairShuffle)
{
    World world;
    for (const char* name : {"en", "sv", "fr", "de", "it", "es"}) {
        const auto language = BoardLanguageSettings::Load(name);
        std::u16string table, vowels;
        for (const auto& letter : language->GetLetters()) {
            table.append(static_cast<size_t>(letter.m_count), letter.m_character);
            if (language->GetVowels().find(Letters::ToText(letter.m_character)) != std::string::npos)
                vowels += letter.m_character;
        }
        Shares dealt, fair;
        std::mt19937 random;
        for (int match = 0; match < Matches; ++match) {
            std::u16string bag = table;
            TWRandom(static_cast<int32_t>(random())).Shuffle(bag);
            dealt.Count(bag, vowels);
            std::ranges::shuffle(bag, random);
            fair.Count(bag, vowels);
        }
        EXPECT_NEAR(dealt.manyVowels, fair.manyVowels, Tolerance) << name;
        EXPECT_NEAR(dealt.triples, fair.triples, Tolerance) << name;
    }
}
