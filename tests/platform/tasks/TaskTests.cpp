#include "platform/objects/World.h"
#include "platform/tasks/MainThreadQueue.h"
#include "platform/tasks/TaskPool.h"

#include <gtest/gtest.h>

#include <memory>

TEST(TaskPool, BringsResultsToTheMainThread)
{
    const auto queue = std::make_shared<MainThreadQueue>();
    TaskPool pool(3);
    int sum = 0;
    for (int number = 1; number <= 100; ++number)
        pool.Run([&, number] { queue->Post([&, number] { sum += number; }); });
    pool.Settle();
    EXPECT_EQ(sum, 0);
    EXPECT_TRUE(queue->Run());
    EXPECT_EQ(sum, 5050);
    EXPECT_FALSE(queue->Run());

    pool.Run([&] { queue->Post([&] { sum = 0; }); });
    pool.Settle();
    queue->Close();
    queue->Post([&] { sum = 0; });
    EXPECT_FALSE(queue->Run());
    EXPECT_EQ(sum, 5050);
}

TEST(MainThreadQueue, LeavesWhatIsPostedMeanwhileForTheNextRun)
{
    MainThreadQueue queue;
    int runs = 0;
    queue.Post([&] {
        ++runs;
        queue.Post([&] { ++runs; });
        throw std::runtime_error("one that fails holds up no other");
    });
    queue.Post([&] { ++runs; });
    queue.Run();
    EXPECT_EQ(runs, 2);
    queue.Run();
    EXPECT_EQ(runs, 3);
}

TEST(TaskPool, AWorldHearsOfFinishedTasksBeforeItsTimeMoves)
{
    World world;
    int rounds = 0;
    std::function<void()> ask = [&, queue = MainThreadQueue::Current()] {
        TaskPool::Current().Run([&, queue] {
            queue->Post([&] {
                if (++rounds < 3) ask();
            });
        });
    };
    ask();
    world.Step();
    EXPECT_EQ(rounds, 3);
}
