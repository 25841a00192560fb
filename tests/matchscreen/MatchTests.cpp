#include "platform/log/Log.h"
#include "tests/matchscreen/MatchClient.h"

#include <gtest/gtest.h>

namespace {

// Two devices and their servers on one hand-driven clock.
class MatchTest : public testing::Test {
protected:
    bool RunUntil(const std::function<bool()>& condition, double limit = 300)
    {
        constexpr double Frame = 1.0 / 20;
        for (double time = 0; time < limit; time += Frame) {
            if (condition()) return true;
            ann.Step(Frame);
            bob.Step(Frame);
        }
        return condition();
    }
    void Meet()
    {
        ann.FindOpponent();
        bob.FindOpponent();
        ASSERT_TRUE(RunUntil(
            [&] { return ann.GetProcess() == "ConnectedToRoom" && bob.GetProcess() == "ConnectedToRoom"; }, 30));
        ann.EnterMatch();
        bob.EnterMatch();
    }

    Log::Capture log;
    MatchClient ann{"ann"};
    MatchClient bob{"bob", ann.backend};
};

} // namespace

TEST_F(MatchTest, BothDevicesAgreeInEveryTurn)
{
    Meet();
    ASSERT_TRUE(RunUntil([&] { return ann.isOver && bob.isOver; }));
    EXPECT_EQ(ann.turns.size(), 10u);
    EXPECT_EQ(ann.turns, bob.turns);
    EXPECT_EQ(ann.Describe(), bob.Describe());
    EXPECT_GT(ann.flow->GetGameBoard().GetAllMoveResults().size(), 5u);
    for (const char* repair : {"There is ", "Hand included", "Tile was", "Score did", "bonuses are", "out of sync"})
        EXPECT_FALSE(log.Contains(repair)) << repair;
}
