/*
 * Checks how work travels between threads: a `TaskPool` runs functions on its workers, they hand
 * their results to a `Dispatcher`, and these run on the main thread when it calls `Run` or steps
 * the world. `ExpectAnswer` wraps a callback so that it makes the same way back.
 */
#include "platform/objects/World.h"
#include "platform/tasks/Dispatcher.h"
#include "platform/tasks/ExpectAnswer.h"
#include "platform/tasks/TaskPool.h"

#include <gtest/gtest.h>

#include <memory>

TEST(TaskPool, BringsResultsToTheMainThread)
{
    const auto queue = std::make_shared<Dispatcher>();
    TaskPool pool(/*threads=*/3);
    int sum = 0;
    // `number` is copied, since the loop goes on before the task runs. `sum` needs no lock, as
    // only functions inside `Run` change it.
    for (int number = 1; number <= 100; ++number)
        pool.Run([&, number] { queue->InvokeAsync([&, number] { sum += number; }); });
    pool.WaitUntilIdle();
    EXPECT_EQ(sum, 0) << "a result was handed over outside of the main thread's `Run`";
    EXPECT_TRUE(queue->Run());
    EXPECT_EQ(sum, 5050); // 1 + 2 + … + 100
    EXPECT_FALSE(queue->Run());

    // `Close` drops the function that is waiting, and the one that is added later.
    pool.Run([&] { queue->InvokeAsync([&] { sum = 0; }); });
    // Without this wait `Close` could come before the function is queued, and the dropping of
    // waiting functions would go untested.
    pool.WaitUntilIdle();
    queue->Close();
    queue->InvokeAsync([&] { sum = 0; });
    EXPECT_FALSE(queue->Run());
    EXPECT_EQ(sum, 5050);
}

TEST(Dispatcher, WorkThatIsAddedDuringARunWaitsForTheNext)
{
    Dispatcher queue;
    int runs = 0;
    queue.InvokeAsync([&] {
        ++runs;
        queue.InvokeAsync([&] { ++runs; });
        throw std::runtime_error("must not keep the others from running");
    });
    queue.InvokeAsync([&] { ++runs; });
    // The first function counts 1, queues another and throws; the second still counts 2. The
    // queued one makes it 3 in the next run.
    queue.Run();
    EXPECT_EQ(runs, 2);
    queue.Run();
    EXPECT_EQ(runs, 3);
}

TEST(TaskPool, AStepWaitsForTasksAndThoseThatTheirResultsStart)
{
    World world;
    int rounds = 0;
    std::function<void()> ask = [&, queue = Dispatcher::Current()] {
        TaskPool::Current().Run([&, queue] {
            queue->InvokeAsync([&] {
                if (++rounds < 3) ask();
            });
        });
    };
    ask();
    world.Step();
    EXPECT_EQ(rounds, 3);
}

TEST(ExpectAnswer, KeepsTheCallbackOnTheMainThread)
{
    // A captured value that notices when it is copied or destroyed on another thread.
    struct Witness {
        explicit Witness(bool& hasLeft) : hasLeft(hasLeft) {}
        // A copy takes over the original's home instead of its own thread, so one made on a worker
        // is noticed.
        Witness(const Witness& other) : hasLeft(other.hasLeft), home(other.home) { CheckThread(); }
        ~Witness() { CheckThread(); }
        void CheckThread() const { hasLeft |= std::this_thread::get_id() != home; }
        bool& hasLeft;
        std::thread::id home = std::this_thread::get_id();
    };
    bool hasLeft = false;
    int answer = 0;
    {
        World world;
        const auto work = [&](std::function<void(int)> callback) {
            TaskPool::Current().Run([tell = ExpectAnswer<int>(std::move(callback))] { tell(7); });
        };
        work([&answer, witness = Witness(hasLeft)](int told) { answer += told; });
        world.Step();
        work([&answer, witness = Witness(hasLeft)](int told) { answer += told; }); // no step: the world ends first
    }
    EXPECT_EQ(answer, 7) << "a callback ran after its world had ended";
    EXPECT_FALSE(hasLeft) << "another thread has copied or destroyed the callback";
}
