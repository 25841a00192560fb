/*
 * Feeds the clock uneven frames and then two jumps in time, and checks the durations it returns.
 */
#include "platform/window/FrameClock.h"

#include <gtest/gtest.h>

TEST(FrameClock, CountsEvenFramesButFollowsTheRealTime)
{
    constexpr double Interval = 1.0 / 60;
    FrameClock clock(100);
    double now = 100;
    double shown = 0;
    for (int i = 0; i < 10000; ++i) {
        // Three frames take 1.21 + 0.91 + 0.91 = 3.03 intervals, so a clock that merely counted
        // frames would end about 100 intervals behind.
        now += Interval * (i % 3 == 0 ? 1.21 : 0.91); // uneven, and on average a little slow
        shown += clock.Begin(now, Interval);
        EXPECT_NEAR(shown, now - 100, Interval);
    }
    EXPECT_EQ(clock.Begin(now + Interval, Interval), Interval);
    EXPECT_NEAR(clock.Begin(now + 600, Interval), 600, Interval * 2); // the machine was asleep
    EXPECT_EQ(clock.Begin(now + 590, Interval), 0) << "the game's time went backwards with the system's";
}
