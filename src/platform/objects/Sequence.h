#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

class Component;
struct SequenceState;

// What a sequence waits for. Lives in the waiting coroutine, so waiting allocates nothing.
class SequenceWait {
public:
    virtual ~SequenceWait() = default;
    virtual bool IsOver() = 0;
    virtual bool IsForEndOfFrame() const { return false; }

    std::exception_ptr exception; // thrown by `IsOver`; the sequence rethrows it
};

// A coroutine that runs over several frames. It can `co_await Seconds(0.2f)`, `NextFrame()`, `EndOfFrame()`,
// `Until(condition)`, another sequence or a tween. Its parameters must be values, as it outlives its caller.
class [[nodiscard]] Sequence {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Sequence(Sequence&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Sequence& operator=(Sequence&& other) noexcept
    {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Sequence()
    {
        if (m_handle) m_handle.destroy();
    }

    // An awaited sequence starts at once; the awaiting one goes on when it has ended.
    bool await_ready() const noexcept { return !m_handle || m_handle.done(); }
    Handle await_suspend(Handle parent) noexcept;
    void await_resume() const;

private:
    friend class Component;
    friend struct SequenceState;
    explicit Sequence(Handle handle) : m_handle(handle) {}
    Handle m_handle;
};

struct Sequence::promise_type {
    SequenceState* state = nullptr; // of the whole chain of awaited sequences
    Handle parent;                  // the sequence that awaits this one; null for the one that was started
    std::exception_ptr exception;

    Sequence get_return_object() { return Sequence(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct FinalAwaiter {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) noexcept;
        void await_resume() noexcept {}
    };
    FinalAwaiter final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }
};

// A handle on a started sequence, to stop it or to await its end. May be kept after that.
class RunningSequence {
public:
    RunningSequence() = default;
    explicit RunningSequence(std::shared_ptr<SequenceState> state) : m_state(std::move(state)) {}
    bool IsRunning() const;
    // Ends the sequence at once or, if it calls this itself, at its next wait.
    void Stop();

    class Awaiter;
    Awaiter operator co_await() const;

private:
    std::shared_ptr<SequenceState> m_state;
};

// Makes a kind of wait usable with `co_await`. Always suspends the sequence, even if the wait is already over.
template <class Wait>
class WaitAwaiter : public Wait {
public:
    using Wait::Wait;
    bool await_ready() { return false; }
    void await_suspend(Sequence::Handle handle);
    void await_resume()
    {
        if (this->exception) std::rethrow_exception(this->exception);
    }
};

void SuspendSequence(Sequence::Handle handle, SequenceWait& wait);

template <class Wait>
void WaitAwaiter<Wait>::await_suspend(Sequence::Handle handle)
{
    SuspendSequence(handle, *this);
}

namespace SequenceWaits {

class ForSeconds : public SequenceWait {
public:
    explicit ForSeconds(double seconds);
    bool IsOver() override;

private:
    double m_end;
};

class ForNextFrame : public SequenceWait {
public:
    bool IsOver() override { return true; }
};

class ForEndOfFrame : public SequenceWait {
public:
    bool IsOver() override { return true; }
    bool IsForEndOfFrame() const override { return true; }
};

class ForCondition : public SequenceWait {
public:
    explicit ForCondition(std::function<bool()> condition) : m_condition(std::move(condition)) {}
    bool IsOver() override { return m_condition(); }

private:
    std::function<bool()> m_condition;
};

class ForSequence : public SequenceWait {
public:
    explicit ForSequence(RunningSequence sequence) : m_sequence(std::move(sequence)) {}
    bool IsOver() override { return !m_sequence.IsRunning(); }

private:
    RunningSequence m_sequence;
};

} // namespace SequenceWaits

// Waits at least until the next frame, however short the time.
using Seconds = WaitAwaiter<SequenceWaits::ForSeconds>;
using NextFrame = WaitAwaiter<SequenceWaits::ForNextFrame>;
using EndOfFrame = WaitAwaiter<SequenceWaits::ForEndOfFrame>;
// Checks the condition once a frame, from the next one on.
using Until = WaitAwaiter<SequenceWaits::ForCondition>;

class RunningSequence::Awaiter : public WaitAwaiter<SequenceWaits::ForSequence> {
public:
    using WaitAwaiter::WaitAwaiter;
    bool await_ready() { return IsOver(); }
};
inline RunningSequence::Awaiter RunningSequence::operator co_await() const { return Awaiter(*this); }
