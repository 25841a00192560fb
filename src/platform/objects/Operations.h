#pragma once

#include "platform/json/ForEachArgument.h"

// Stands in a component class: names the methods that authored data, such as a clip, may call. They have no parameters.
//
//     OPERATIONS(Component, StartShake, Fracture, SpawnCards)
//
// `Base` is the class's base class. What follows in the class is private.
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
