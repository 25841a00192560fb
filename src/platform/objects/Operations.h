#pragma once

#include "platform/json/ForEachArgument.h"

// Inside a component class: operations without arguments that authored data, such as a clip, may call by name.
//
//     OPERATIONS(Component, StartShake, Fracture, SpawnCards)
//
// `Base` is the class it extends. Ends in `private:`.
#define OPERATIONS(Base, ...)                                                                                          \
public:                                                                                                                \
    bool CallOperation(std::string_view operation) override                                                            \
    {                                                                                                                  \
        FOR_EACH_ARGUMENT(CALL_IF_NAMED, __VA_ARGS__)                                                                  \
        return Base::CallOperation(operation);                                                                         \
    }                                                                                                                  \
                                                                                                                       \
private:
#define CALL_IF_NAMED(name)                                                                                            \
    if (operation == #name) {                                                                                          \
        name();                                                                                                        \
        return true;                                                                                                   \
    }
