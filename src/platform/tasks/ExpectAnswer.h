#pragma once

#include "platform/tasks/Dispatcher.h"

#include <functional>
#include <memory>
#include <utility>

namespace ExpectedAnswers {

// Main thread only. Whatever is still kept when the world ends goes with it.
void Keep(std::shared_ptr<const void> callback);
std::shared_ptr<const void> Take(const void* callback);

} // namespace ExpectedAnswers

// Returns a function that another thread calls once, with the value that `callback` then gets on the main thread. The
// callback itself never leaves the main thread: it may refer to objects, whose references are counted without a lock.
//     TaskPool::Current().Run([tell = ExpectAnswer<int>(WhileAlive(this, [this](int sum) { … }))] { tell(Add()); });
template <class Value>
std::function<void(Value)> ExpectAnswer(std::function<void(Value)> callback)
{
    const auto kept = std::make_shared<const std::function<void(Value)>>(std::move(callback));
    ExpectedAnswers::Keep(kept);
    return [call = kept.get(), mainThread = Dispatcher::Current()](Value value) {
        mainThread->InvokeAsync([call, value = std::move(value)]() mutable {
            if (const auto taken = ExpectedAnswers::Take(call)) (*call)(std::move(value));
        });
    };
}
