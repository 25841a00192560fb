#pragma once

#include "platform/objects/Ref.h"

#include <utility>

// Wraps a callback so that it does nothing once `owner` is destroyed:
//     queue.QueueRequest(request, WhileAlive(this, [this](auto reply, auto error) { … }));
template <class Function>
auto WhileAlive(Object* owner, Function function)
{
    return [owner = Ref<Object>(owner), function = std::move(function)](auto&&... arguments) {
        if (owner) function(std::forward<decltype(arguments)>(arguments)...);
    };
}
