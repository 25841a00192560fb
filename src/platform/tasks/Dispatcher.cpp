/*
 * Passes functions from other threads to the main thread: `InvokeAsync` appends under the lock,
 * `Run` takes the list and calls it, and the end of the world closes the queue.
 */
#include "platform/tasks/Dispatcher.h"

#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

#include <exception>
#include <utility>

namespace {

struct WorldQueue {
    std::shared_ptr<Dispatcher> queue = std::make_shared<Dispatcher>();
    ~WorldQueue() { queue->Close(); }
};
const WorldValue<WorldQueue> s_queue;

} // namespace

const std::shared_ptr<Dispatcher>& Dispatcher::Current() { return s_queue->queue; }

void Dispatcher::InvokeAsync(Work work)
{
    std::lock_guard guard(m_lock);
    if (!m_closed) m_waiting.push_back(std::move(work));
}

bool Dispatcher::Run()
{
    std::vector<Work> batch;
    {
        std::lock_guard guard(m_lock);
        // Taking the whole list lets the functions run without the lock, so they may call
        // `InvokeAsync`; what they add waits for the next `Run`.
        batch.swap(m_waiting);
    }
    for (const Work& work : batch) {
        try {
            work();
        } catch (const std::exception& exception) {
            Debug::LogException(exception);
        }
    }
    return !batch.empty();
}

void Dispatcher::Close()
{
    std::vector<Work> dropped; // destroyed after the lock's release, as its destructors may call `InvokeAsync`
    std::lock_guard guard(m_lock);
    m_closed = true;
    dropped.swap(m_waiting);
}
