#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// A few threads for work that would hold up a frame. Results go back through a Dispatcher.
class TaskPool {
public:
    using Task = std::function<void()>;

    // The current world's, made at first use.
    static TaskPool& Current();

    explicit TaskPool(int threads = 2);
    ~TaskPool(); // finishes the tasks that run, drops the others

    void Run(Task task);

    // Waits until nothing runs or waits.
    void Settle();

private:
    void Work();

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<Task> m_waiting;
    int m_running = 0;
    bool m_ended = false;
    std::vector<std::thread> m_threads;
};
