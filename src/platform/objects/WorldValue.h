#pragma once

#include "platform/objects/World.h"

#include <functional>
#include <memory>
#include <utility>

// Replaces a static variable: every world has a value of its own, which is created at its first use. When a world ends,
// its values are destroyed in the reverse order. Declare it at namespace scope or as a static member, never as a local.
template <class T>
class WorldValue {
public:
    WorldValue() : m_make([] { return std::make_shared<T>(); }) {}
    explicit WorldValue(T initial) : m_make([initial = std::move(initial)] { return std::make_shared<T>(initial); }) {}

    T& Get() const
    {
        World& world = World::Current();
        if (void* value = world.ValueAt(m_index)) return *static_cast<T*>(value);
        std::shared_ptr<T> made = m_make();
        world.ValueAt(m_index) = made.get();
        world.TakeOwnership(made);
        return *made;
    }
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }
    // Sets the current world's value. Constant, as a WorldValue itself never changes.
    const WorldValue& operator=(T value) const
    {
        Get() = std::move(value);
        return *this;
    }

private:
    std::function<std::shared_ptr<T>()> m_make;
    size_t m_index = World::NewValueIndex();
};
