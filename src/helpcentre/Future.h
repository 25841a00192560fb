#pragma once

#include "platform/objects/Event.h"
#include "platform/tasks/ExpectAnswer.h"
#include "platform/tasks/TaskPool.h"

#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

namespace ZelCenterTool {

enum class FutureState : int32_t { Pending = 0, Processing = 1, Success = 2, Error = 3 };

// A result that may still have to come. Only the main thread may use it; what runs in the background is the work that
// is given to `Process`. A callback is dropped with its owner, and called at once if the result is there already.
template <class T>
class Future : public std::enable_shared_from_this<Future<T>> {
public:
    using Callback = std::function<void(const Future&)>;

    FutureState State() const { return m_state; }
    const T& Value() const
    {
        if (!m_value) throw std::logic_error("value is not available unless state is Success.");
        return *m_value;
    }
    const std::string& Error() const
    {
        if (m_state != FutureState::Error) throw std::logic_error("error is not available unless state is Error.");
        return m_error;
    }

    Future& OnSuccess(const Object* owner, Callback callback)
    {
        return AddCallback(m_onSuccess, FutureState::Success, owner, std::move(callback));
    }
    Future& OnError(const Object* owner, Callback callback)
    {
        return AddCallback(m_onError, FutureState::Error, owner, std::move(callback));
    }
    Future& OnComplete(const Object* owner, const Callback& callback)
    {
        return OnSuccess(owner, callback).OnError(owner, callback);
    }

    // Runs `work` in the background. The future gets the result or, if `work` throws, the error.
    Future& Process(std::function<T()> work)
    {
        StartProcessing("Cannot process a future that isn't in the Pending state.");
        struct Outcome {
            std::optional<T> value;
            std::string error;
        };
        // Called in the background, `finish` passes the outcome to this callback on the main thread.
        const auto finish = ExpectAnswer<Outcome>([self = this->shared_from_this()](Outcome outcome) {
            self->Finish(std::move(outcome.value), std::move(outcome.error));
        });
        TaskPool::Current().Run([work = std::move(work), finish] {
            Outcome outcome;
            try {
                outcome.value = work();
            } catch (const std::exception& exception) {
                outcome.error = exception.what();
            }
            finish(std::move(outcome));
        });
        return *this;
    }
    void Assign(T value)
    {
        StartProcessing("Cannot assign a value to a future that isn't in the Pending state.");
        Finish(std::move(value), {});
    }
    void Fail(std::string error)
    {
        StartProcessing("Cannot fail future that isn't in the Pending state.");
        Finish({}, std::move(error));
    }

private:
    void StartProcessing(const char* errorIfNotPending)
    {
        if (m_state != FutureState::Pending) throw std::logic_error(errorIfNotPending);
        m_state = FutureState::Processing;
    }
    void Finish(std::optional<T> value, std::string error)
    {
        const auto self = this->shared_from_this(); // a callback may drop the last reference
        m_value = std::move(value);
        m_error = std::move(error);
        m_state = m_value ? FutureState::Success : FutureState::Error;
        (m_value ? m_onSuccess : m_onError)(*this);
    }
    // Calls back at once if `state` has been reached.
    Future& AddCallback(Event<const Future&>& event, FutureState state, const Object* owner, Callback callback)
    {
        if (m_state == state)
            callback(*this);
        else
            event.Add(owner, std::move(callback));
        return *this;
    }

    FutureState m_state = FutureState::Pending;
    std::optional<T> m_value;
    std::string m_error;
    Event<const Future&> m_onSuccess;
    Event<const Future&> m_onError;
};

} // namespace ZelCenterTool
