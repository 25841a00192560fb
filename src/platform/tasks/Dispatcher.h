#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

// A queue of functions that any thread may fill, and that the main thread calls. Threads hold it by shared_ptr, as they
// may outlive the world that they work for.
class Dispatcher {
public:
    using Work = std::function<void()>;

    // The current world's queue. `Run` is called at the start of each step, and `Close` when the world ends.
    static const std::shared_ptr<Dispatcher>& Current();

    void InvokeAsync(Work work);

    // Main thread only: calls the functions that are waiting, in their order. Returns false if there were none.
    bool Run();

    // Main thread only: drops the functions that are waiting, and all that are added later.
    void Close();

private:
    std::mutex m_lock;
    std::vector<Work> m_waiting;
    bool m_closed = false;
};
