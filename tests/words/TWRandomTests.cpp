#include "words/TWRandom.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

// The numbers here must not change, since players with different versions of the game would see different matches.
TEST(TWRandom, SameSeedGivesTheSameNumbersOnEveryDevice)
{
    // Of a seed, only the lower 32 bits count.
    const struct {
        int64_t seed;
        std::vector<int> numbers;
    } cases[] = {{0, {23, 62, 97, 84}}, {5, {48, 87, 98}}, {5 + (int64_t(1) << 32), {48, 87, 98}}, {-1, {98}}};
    for (const auto& [seed, numbers] : cases) {
        TWRandom random(seed);
        for (const int number : numbers)
            EXPECT_EQ(random.NextInt(100), number) << "seed " << seed;
    }
    EXPECT_EQ(TWRandom(0).Next(), 1013904223);
    EXPECT_THROW(TWRandom(0).NextInt(0), std::out_of_range);
}

TEST(TWRandom, ShufflesAlikeOnEveryDevice)
{
    const auto shuffled = [](int64_t seed, int count) {
        std::vector<int> numbers(count);
        std::iota(numbers.begin(), numbers.end(), 0);
        TWRandom(seed).Shuffle(numbers);
        return numbers;
    };
    EXPECT_EQ(shuffled(0, 5), (std::vector{4, 0, 1, 2, 3}));
    EXPECT_EQ(shuffled(1, 5), (std::vector{0, 1, 2, 4, 3}));
    EXPECT_EQ(shuffled(42, 10), (std::vector{0, 4, 6, 5, 2, 8, 1, 9, 7, 3}));
    EXPECT_EQ(shuffled(-1, 10), (std::vector{9, 6, 3, 0, 2, 7, 5, 4, 1, 8}));
    EXPECT_EQ(shuffled(0, 1), std::vector{0});
}
