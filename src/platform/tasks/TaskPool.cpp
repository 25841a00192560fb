#include "platform/tasks/TaskPool.h"

#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "platform/tasks/Dispatcher.h"

#include <exception>
#include <memory>
#include <utility>

namespace {

const WorldValue<std::unique_ptr<TaskPool>> s_pool;

// Runs the functions that other threads have sent to the main thread. The game on screen waits for no tasks. A world
// that is stepped by hand waits for all of them, also for those that the functions start, so that it does the same
// every time.
void DeliverResults(World& world, double)
{
    do {
        if (*s_pool && !world.Options().inRealTime) (*s_pool)->WaitUntilIdle();
    } while (Dispatcher::Current()->Run() && !world.Options().inRealTime);
}
[[maybe_unused]] const bool s_hooked = World::AddStepHook(StepPhase::BackgroundResults, &DeliverResults);

} // namespace

TaskPool& TaskPool::Current()
{
    if (!*s_pool) *s_pool = std::make_unique<TaskPool>();
    return **s_pool;
}

TaskPool::TaskPool(int threads)
{
    for (int index = 0; index < threads; ++index)
        m_threads.emplace_back(&TaskPool::Work, this);
}

TaskPool::~TaskPool()
{
    std::deque<Task> dropped; // destroyed after the lock's release, as its destructors may call `Run`
    {
        std::lock_guard guard(m_lock);
        m_ended = true;
        dropped.swap(m_waiting);
    }
    m_changed.notify_all();
    for (std::thread& thread : m_threads)
        thread.join();
}

void TaskPool::Run(Task task)
{
    {
        std::lock_guard guard(m_lock);
        m_waiting.push_back(std::move(task));
    }
    m_changed.notify_all();
}

void TaskPool::WaitUntilIdle()
{
    std::unique_lock guard(m_lock);
    m_changed.wait(guard, [this] { return m_waiting.empty() && m_running == 0; });
}

void TaskPool::Work()
{
    std::unique_lock guard(m_lock);
    while (true) {
        m_changed.wait(guard, [this] { return m_ended || !m_waiting.empty(); });
        if (m_ended) return;
        Task task = std::move(m_waiting.front());
        m_waiting.pop_front();
        ++m_running;
        guard.unlock();
        try {
            task();
        } catch (const std::exception& exception) {
            Debug::LogException(exception);
        }
        task = nullptr; // destroys what the task captured before the task counts as done
        guard.lock();
        --m_running;
        m_changed.notify_all();
    }
}
