#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// A few threads for work that would hold up a frame. Tasks hand their results to the main thread through `ExpectAnswer`
// or a `Dispatcher`.
class TaskPool {
public:
    using Task = std::function<void()>;

    // The current world's pool, created at its first use.
    static TaskPool& Current();

    explicit TaskPool(int threads = 2);
    ~TaskPool(); // waits for the running tasks, and drops the others

    void Run(Task task);

    // Blocks until all tasks are done.
    void WaitUntilIdle();

private:
    void Work();

    std::mutex m_lock;
    std::condition_variable m_changed; // a task was added or is done, or the pool ends
    std::deque<Task> m_waiting;
    int m_running = 0; // tasks
    bool m_ended = false;
    std::vector<std::thread> m_threads;
};
