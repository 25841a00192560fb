#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

// Brings work from any thread to the main one. Threads hold it by shared_ptr, so that they may outlive the game that
// they worked for.
class Dispatcher {
public:
    using Work = std::function<void()>;

    // The current world's. It runs at the start of each step, and closes when the world ends.
    static const std::shared_ptr<Dispatcher>& Current();

    void InvokeAsync(Work work);

    // Main thread: runs what was posted so far, in that order. False when there was nothing.
    bool Run();

    // Main thread: drops what waits, and all that comes later.
    void Close();

private:
    std::mutex m_lock;
    std::vector<Work> m_waiting;
    bool m_closed = false;
};
