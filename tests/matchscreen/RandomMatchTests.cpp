#include "platform/log/Log.h"
#include "tests/support/RandomMatch.h"

#include <gtest/gtest.h>

// A short run of the benchmark BothDevicesAgree, which plays thousands of matches.
TEST(RandomMatches, LookTheSameOnBothDevices)
{
    int turns = 0;
    for (const uint32_t seed : {31, 89}) {
        const Log::Capture log;
        RandomMatches matches(seed);
        EXPECT_EQ(matches.Play(/*disturbances=*/2), std::vector<std::string>{}) << "in match " << seed;
        turns += matches.turns;
    }
    EXPECT_GT(turns, 0) << "both matches ended in their first turn, so nothing was compared";
}

// While boosters animate tiles, the players pick these up, lay and shuffle them, and play the next card. A short run of
// the benchmark EverythingComesToRest.
TEST(RandomMatches, LeaveTilesAndCardsInTheirRestingStateAfterBoosters)
{
    const Log::Capture log;
    EXPECT_EQ(RandomMatches(203).PlayAndFindDisplaced(), std::set<std::string>{});
}

// As a tampered opponent or a broken room may send them.
TEST(RandomMatches, SurviveImpossibleStates)
{
    const Log::Capture log;
    EXPECT_EQ(RandomMatches(1).Play(/*disturbances=*/1, /*impossibleShare=*/0.7), std::vector<std::string>{});
    EXPECT_TRUE(log.Contains("refused")) << "no impossible state was sent";
}
