#include "platform/log/Log.h"
#include "tests/support/RandomMatch.h"

#include <gtest/gtest.h>

// A short run of the benchmark BothDevicesAgree, which plays thousands.
TEST(RandomMatches, LookTheSameOnBothDevices)
{
    int turns = 0; // a match may end in its first one
    for (const uint32_t seed : {31, 89}) {
        const Log::Capture log;
        RandomMatches matches(seed);
        EXPECT_EQ(matches.Play(2), std::vector<std::string>{}) << "in match " << seed;
        turns += matches.turns;
    }
    EXPECT_GT(turns, 0);
}

// People pick up, lay, take back and shuffle what cards are at work on, and play the next card meanwhile. A short run
// of the benchmark EverythingComesToRest.
TEST(RandomMatches, ShowWhatRecordsSayOnceCardsAreOver)
{
    const Log::Capture log;
    EXPECT_EQ(RandomMatches(203).FindUnrest(), std::set<std::string>{});
}

// A changed opponent, or a broken room.
TEST(RandomMatches, OutliveWhatNoMatchCanBe)
{
    const Log::Capture log;
    EXPECT_EQ(RandomMatches(1).Play(1, 0.7), std::vector<std::string>{});
    EXPECT_TRUE(log.Contains("refused"));
}
