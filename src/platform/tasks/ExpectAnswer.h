#pragma once

#include "platform/tasks/Dispatcher.h"

#include <functional>
#include <memory>
#include <utility>

// The callbacks of the current world that wait for another thread's answer. They are dropped when the world ends. Main
// thread only.
namespace ExpectedAnswers {

void Keep(std::shared_ptr<const void> callback);
std::shared_ptr<const void> Take(const void* callback); // null if it was dropped or taken before

} // namespace ExpectedAnswers

// Returns a function that another thread calls once, with the value that `callback` then gets on the main thread. The
// callback itself stays on the main thread, since it may hold a `Ref`, which other threads mustn't copy or destroy.
//     TaskPool::Current().Run([tell = ExpectAnswer<int>(WhileAlive(this, [this](int sum) { … }))] { tell(Add()); });
template <class Value>
std::function<void(Value)> ExpectAnswer(std::function<void(Value)> callback)
{
    const auto kept = std::make_shared<const std::function<void(Value)>>(std::move(callback));
    ExpectedAnswers::Keep(kept);
    return [call = kept.get(), mainThread = Dispatcher::Current()](Value value) {
        mainThread->InvokeAsync([call, value = std::move(value)]() mutable {
            // `taken` keeps the callback alive during the call.
            if (const auto taken = ExpectedAnswers::Take(call)) (*call)(std::move(value));
        });
    };
}
