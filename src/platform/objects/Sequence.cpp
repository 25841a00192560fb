#include "platform/objects/Sequence.h"

#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <vector>

// A started sequence and the chain of sequences that it awaits, of which the innermost runs or waits.
struct SequenceState : std::enable_shared_from_this<SequenceState> {
    SequenceState(Sequence sequence, std::shared_ptr<void> kept)
        : kept(std::move(kept)), root(std::move(sequence)), innermost(root.m_handle)
    {
        innermost.promise().state = this;
    }

    std::shared_ptr<void> kept; // a lambda's captures, which its coroutine uses
    Sequence root;
    Sequence::Handle innermost;
    SequenceWait* wait = nullptr; // what the innermost coroutine waits for
    // What `Time::FrameCount` and the runner's `endOfFrameCount` were when the wait began. Only a higher count can end
    // the wait.
    int64_t waitingSinceFrame = 0;
    int64_t waitingSinceEndOfFrame = 0;
    bool running = false;
    bool stopped = false;
    bool ended = false;

    void ResumeIfWaitIsOver()
    {
        const auto self = shared_from_this(); // keeps this state until the function returns
        running = true;                       // `IsOver` may call `Stop`, which must not destroy `wait` during the call
        // An exception ends the wait, too: the coroutine is resumed below, and throws it.
        bool isOver = true;
        try {
            isOver = wait->IsOver();
        } catch (...) {
            wait->exception = std::current_exception();
        }
        running = false;
        if (stopped)
            End();
        else if (isOver)
            Resume();
    }

    void Resume()
    {
        const auto self = shared_from_this();
        running = true;
        wait = nullptr;
        innermost.resume();
        running = false;
        if (root.m_handle.done()) {
            const std::exception_ptr exception = root.m_handle.promise().exception;
            End();
            if (exception) LogException(exception);
        } else if (stopped) {
            End();
        }
    }

    void Stop()
    {
        stopped = true;
        if (!running && !ended) End();
    }

    void End()
    {
        ended = true;
        wait = nullptr;
        innermost = nullptr;
        // The destructors of the coroutine's locals may use this state, so `root` is empty before they run.
        {
            const Sequence ending = std::move(root);
        }
        kept = nullptr;
    }

    static void LogException(const std::exception_ptr& exception)
    {
        try {
            std::rethrow_exception(exception);
        } catch (const std::exception& known) {
            Debug::LogException(known);
        } catch (...) {
            Debug::LogError("a sequence ended with an unknown exception");
        }
    }
};

namespace {

// Resumes the started sequences of a world when their waits are over.
struct SequenceRunner {
    std::vector<std::shared_ptr<SequenceState>> states;
    int64_t endOfFrameCount = 0;

    // Called in the phases `Sequences` and `EndOfFrame` of a step.
    void Resume(StepPhase phase)
    {
        const bool atEndOfFrame = phase == StepPhase::EndOfFrame;
        const size_t count = states.size();
        for (size_t i = 0; i < count; ++i) {
            SequenceState& state = *states[i];
            if (state.ended || !state.wait || state.wait->IsForEndOfFrame() != atEndOfFrame) continue;
            if (atEndOfFrame ? state.waitingSinceEndOfFrame >= endOfFrameCount
                             : state.waitingSinceFrame >= Time::FrameCount())
                continue;
            state.ResumeIfWaitIsOver();
        }
        if (atEndOfFrame) std::erase_if(states, [](const auto& state) { return state->ended; });
    }
};

const WorldValue<SequenceRunner> s_runner;

[[maybe_unused]] const bool s_hooked =
    World::AddStepHook(StepPhase::Sequences, [](World&, double) { s_runner->Resume(StepPhase::Sequences); }) &&
    World::AddStepHook(StepPhase::EndOfFrame, [](World&, double) {
        ++s_runner->endOfFrameCount;
        s_runner->Resume(StepPhase::EndOfFrame);
    });

} // namespace

Sequence::Handle Sequence::await_suspend(Handle parent) noexcept
{
    promise_type& promise = m_handle.promise();
    promise.parent = parent;
    promise.state = parent.promise().state;
    promise.state->innermost = m_handle;
    return m_handle;
}

void Sequence::await_resume() const
{
    if (m_handle && m_handle.promise().exception) std::rethrow_exception(m_handle.promise().exception);
}

// Goes on with the sequence that awaits the ended one, if any.
std::coroutine_handle<> Sequence::promise_type::FinalAwaiter::await_suspend(Handle ended) noexcept
{
    const Handle parent = ended.promise().parent;
    if (!parent) return std::noop_coroutine();
    parent.promise().state->innermost = parent;
    return parent;
}

void SuspendSequence(Sequence::Handle handle, SequenceWait& wait)
{
    SequenceState& state = *handle.promise().state;
    state.wait = &wait;
    state.waitingSinceFrame = Time::FrameCount();
    state.waitingSinceEndOfFrame = s_runner->endOfFrameCount;
}

bool RunningSequence::IsRunning() const { return m_state && !m_state->ended; }

void RunningSequence::Stop()
{
    if (m_state) m_state->Stop();
}

namespace SequenceWaits {

ForSeconds::ForSeconds(double seconds) : m_end(Time::Now() + seconds) {}

bool ForSeconds::IsOver()
{
    constexpr double Rounding = 1e-6; // the sum of many frames of 1/60 s isn't exact
    return Time::Now() + Rounding >= m_end;
}

} // namespace SequenceWaits

// ---- sequences of a component ----

RunningSequence Component::StartSequence(Sequence sequence) { return RunSequence(std::move(sequence), nullptr); }

RunningSequence Component::RunSequence(Sequence sequence, std::shared_ptr<void> kept)
{
    if (!sequence.m_handle || m_destructionBegun) return {};
    if (!m_object->IsActive()) {
        Debug::LogWarning("no sequence can run on the inactive object " + m_object->GetName(), m_object);
        return {};
    }
    std::erase_if(m_sequences, [](const auto& state) { return state->ended; });
    const auto state = std::make_shared<SequenceState>(std::move(sequence), std::move(kept));
    m_sequences.push_back(state);
    s_runner->states.push_back(state);
    state->Resume();
    return RunningSequence(state);
}

void Component::StopAllSequences()
{
    for (const auto& state : std::exchange(m_sequences, {}))
        state->Stop();
}

RunningSequence Component::CallLater(float seconds, std::function<void()> function)
{
    return StartSequence([seconds, function = std::move(function)]() -> Sequence {
        co_await Seconds(seconds);
        function();
    });
}
