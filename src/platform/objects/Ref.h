/*
 * Pairs a typed pointer with a life record, on which it keeps a hold of its own. The target,
 * comparisons and the hash are read through `Get`, which yields null once the record no longer
 * names an object, so holders needn't be told when it goes.
 */
#pragma once

#include "platform/objects/Object.h"

#include <concepts>
#include <cstddef>
#include <functional>
#include <utility>

// A reference that reads as empty once its object is destroyed. `T` may be an incomplete type.
template <class T>
class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_target(target)
    {
        if (target) Hold(static_cast<const Object*>(target)->Life());
    }
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : m_target(other.m_target) { Hold(other.m_life); }
    // The hold moves along with the pointers, so the destructor of `other` releases nothing.
    Ref(Ref&& other) noexcept
        : m_life(std::exchange(other.m_life, nullptr)), m_target(std::exchange(other.m_target, nullptr))
    {
    }
    template <class Derived>
        requires std::convertible_to<Derived*, T*>
    Ref(const Ref<Derived>& other) : Ref(other.Get())
    {
    }
    // For code to which `T` is incomplete, so that it can't ask the target for its life record.
    Ref(LifeRecord* life, T* target) : m_target(target) { Hold(life); }
    ~Ref()
    {
        if (m_life) m_life->Release();
    }

    // Taking `other` by value serves copies and moves alike: after the swap, it carries the old
    // record away and releases it.
    Ref& operator=(Ref other) noexcept
    {
        std::swap(m_life, other.m_life);
        std::swap(m_target, other.m_target);
        return *this;
    }

    // `m_target` keeps its old address after the object's end, so it must not be followed without
    // this check.
    T* Get() const { return m_life && m_life->object ? m_target : nullptr; }
    LifeRecord* Life() const { return m_life; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    void Hold(LifeRecord* life)
    {
        m_life = life;
        if (life) life->Hold();
    }

    LifeRecord* m_life = nullptr;
    T* m_target = nullptr;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<const T*>()(ref.Get()); }
};
