#include "platform/log/Log.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

class Runner : public Component {
    PUBLISH(Runner, Component)
};
REGISTER_COMPONENT(Runner)

struct SequenceTest : testing::Test {
    World world;
    Runner& runner = SceneObject::Create("runner").AddComponent<Runner>();
    std::string log;
};

// Writes "c", and "d" a frame later.
Sequence Child(std::string* log)
{
    *log += "c";
    co_await NextFrame();
    *log += "d";
}

} // namespace

TEST_F(SequenceTest, RunsAtOnceToItsFirstWaitAndSeveralResumeInOrder)
{
    // Writes the name at once, at the end of the frame in which `Child` has ended, and 0.1 seconds later.
    const auto play = [&](char name) {
        return [this, name]() -> Sequence {
            log += name;
            co_await Child(&log);
            co_await EndOfFrame();
            log += name;
            co_await Seconds(0.1);
            log += name;
        };
    };
    runner.StartSequence(play('1'));
    runner.StartSequence(play('2'));
    EXPECT_EQ(log, "1c2c");
    world.Step();
    EXPECT_EQ(log, "1c2cdd12"); // both children have ended
    world.Run(0.09);
    EXPECT_EQ(log, "1c2cdd12");
    world.Run(0.02);
    EXPECT_EQ(log, "1c2cdd1212");
}

TEST_F(SequenceTest, EndsWithItsObjectButSurvivesADisabledComponent)
{
    struct Local {
        std::string* log;
        ~Local() { *log += "end"; }
    };
    const auto forever = [this]() -> Sequence {
        const Local local{&log};
        for (;;) {
            co_await NextFrame();
            log += ".";
        }
    };
    const RunningSequence running = runner.StartSequence(forever);
    runner.SetEnabled(false);
    world.Step();
    EXPECT_EQ(log, ".");
    runner.GetObject().SetActive(false);
    EXPECT_EQ(log, ".end") << "the locals of a stopped sequence weren't destroyed at once";
    EXPECT_FALSE(running.IsRunning());
    Log::Capture warnings; // the next line logs one
    EXPECT_FALSE(runner.StartSequence(forever).IsRunning()) << "a sequence runs on an inactive object";
    runner.GetObject().SetActive(true);
    const RunningSequence ofTransform = runner.GetTransform().StartSequence(forever);
    runner.GetObject().Destroy();
    EXPECT_FALSE(ofTransform.IsRunning());
    world.Step();
    EXPECT_EQ(log, ".endend"); // once for each of the two sequences that ran
}

TEST_F(SequenceTest, EndsAtItsNextWaitAfterStoppingItself)
{
    RunningSequence self;
    self = runner.StartSequence([&]() -> Sequence {
        co_await NextFrame();
        self.Stop();
        log += "a";
        co_await NextFrame();
        log += "b";
    });
    bool awaited = false;
    runner.StartSequence([&]() -> Sequence {
        co_await self;
        awaited = true;
    });
    world.Run(0.1);
    EXPECT_EQ(log, "a");
    EXPECT_TRUE(awaited) << "the sequence still waits for the one that was stopped";
}

TEST_F(SequenceTest, MayDestroyItsOwnObject)
{
    // Each sequence writes "!" in the condition that it waits for, and "?" after the wait. The first one destroys its
    // object after the wait, the second one already in the condition, and so never comes to its "?".
    Runner& other = SceneObject::Create("other").AddComponent<Runner>();
    for (Runner* owner : {&runner, &other})
        owner->StartSequence([this, owner, &other]() -> Sequence {
            co_await Until([this, owner, &other, end = std::string("!")] {
                if (owner == &other) owner->GetObject().Destroy();
                log += end; // still there, though the object is destroyed
                return true;
            });
            owner->GetObject().Destroy();
            log += "?";
            co_await NextFrame();
            log += "never";
        });
    world.Run(0.1);
    EXPECT_EQ(log, "!?!") << "the first sequence writes \"!?\", the second one only \"!\"";
}

TEST_F(SequenceTest, ExceptionsReachTheAwaitingSequenceOrElseTheLog)
{
    Log::Capture lines;
    const auto fail = []() -> Sequence { co_await Until([]() -> bool { throw std::runtime_error("broken"); }); };
    runner.StartSequence([&]() -> Sequence {
        try {
            co_await fail();
        } catch (const std::runtime_error&) {
            log += "caught";
        }
    });
    runner.StartSequence(fail);
    world.Run(0.1);
    EXPECT_EQ(log, "caught");
    EXPECT_EQ(lines.Lines(), std::vector<std::string>{"error: broken"});
}
