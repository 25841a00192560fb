#pragma once

#include "platform/objects/Object.h"

#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Calls its subscribers in the order in which they were added. A subscription ends when its subscriber is destroyed.
// Subscribers may be added or removed during a call: new ones are first called the next time, removed or destroyed ones
// no more. A subscriber may even destroy the event.
template <class... Arguments>
class Event {
public:
    Event() = default;
    // A copy has no subscribers: they have subscribed to the original.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    ~Event()
    {
        if (m_list) m_list->ended = true;
    }

    template <class Subscriber, class Class, class Result, class... Parameters>
        requires std::derived_from<Subscriber, Class> &&
                 std::invocable<Result (Class::*)(Parameters...), Class*, Arguments...>
    void Add(Subscriber* subscriber, Result (Class::*method)(Parameters...))
    {
        Class* target = subscriber;
        Append(Entry(subscriber, KeyOf(method),
                     [target, method](Arguments... arguments) { (target->*method)(arguments...); }));
    }
    template <class Subscriber, class Class, class Result, class... Parameters>
        requires std::derived_from<Subscriber, Class>
    void Remove(Subscriber* subscriber, Result (Class::*method)(Parameters...))
    {
        RemoveLast(subscriber, KeyOf(method));
    }

    // The function stays subscribed until `owner` is destroyed, or until `Remove(owner)`, which removes all functions
    // that were added for this owner, but no methods.
    template <class Function>
        requires std::invocable<Function, Arguments...>
    void Add(const Object* owner, Function function)
    {
        Append(Entry(owner, Key{}, std::move(function)));
    }
    void Remove(const Object* owner)
    {
        while (RemoveLast(owner, Key{})) {
        }
    }

    // Free functions stay subscribed until they are removed.
    void Add(void (*function)(Arguments...)) { Append(Entry(nullptr, KeyOf(function), function)); }
    void Remove(void (*function)(Arguments...)) { RemoveLast(nullptr, KeyOf(function)); }

    void Clear()
    {
        if (!m_list) return;
        for (Entry& entry : m_list->entries)
            entry.removed = true;
        EraseDeadEntries(*m_list);
    }

    bool HasSubscribers() const
    {
        if (!m_list) return false;
        for (const Entry& entry : m_list->entries)
            if (entry.IsLive()) return true;
        return false;
    }

    void operator()(Arguments... arguments) const
    {
        if (!m_list) return;
        const std::shared_ptr<List> list = m_list;
        const size_t count = list->entries.size();
        const ActiveCall activeCall(*list);
        for (size_t i = 0; i < count && !list->ended; ++i)
            if (list->entries[i].IsLive()) {
                const auto call = list->entries[i].call; // a copy, as the call may add entries and so move this one
                (*call)(arguments...);
            }
    }

private:
    // The bytes of a pointer to a method or function, by which it is removed; zeros for other function objects.
    struct Key {
        unsigned char bytes[2 * sizeof(void*)] = {};
        bool operator==(const Key& other) const { return std::memcmp(bytes, other.bytes, sizeof(bytes)) == 0; }
    };

    struct Entry {
        template <class Function>
        Entry(const Object* owner, Key key, Function function)
            : life(owner ? owner->Life() : nullptr),
              subscriber(owner),
              key(key),
              call(std::make_shared<std::function<void(Arguments...)>>(std::move(function)))
        {
            if (life) life->Hold();
        }
        Entry(Entry&& other) noexcept
            : life(std::exchange(other.life, nullptr)),
              subscriber(other.subscriber),
              key(other.key),
              call(std::move(other.call)),
              removed(other.removed)
        {
        }
        Entry& operator=(Entry&& other) noexcept
        {
            std::swap(life, other.life);
            std::swap(subscriber, other.subscriber);
            std::swap(key, other.key);
            std::swap(call, other.call);
            std::swap(removed, other.removed);
            return *this;
        }
        ~Entry()
        {
            if (life) life->Release();
        }
        bool IsLive() const { return !removed && (!life || life->object); }

        LifeRecord* life;         // tells whether the subscriber still exists; null for a free function
        const Object* subscriber; // only to find the entry: may be destroyed
        Key key;
        std::shared_ptr<std::function<void(Arguments...)>> call;
        bool removed = false;
    };

    struct List {
        std::vector<Entry> entries;
        int activeCalls = 0; // calls of the event that haven't returned yet
        bool ended = false;  // the event is destroyed
    };

    // While an ActiveCall exists, no entry is erased, so that the calling loop's index stays right.
    struct ActiveCall {
        explicit ActiveCall(List& list) : list(list) { ++list.activeCalls; }
        ~ActiveCall()
        {
            --list.activeCalls;
            EraseDeadEntries(list);
        }
        List& list;
    };

    template <class Pointer>
    static Key KeyOf(Pointer pointer)
    {
        static_assert(sizeof(pointer) <= sizeof(Key));
        Key key;
        std::memcpy(key.bytes, &pointer, sizeof(pointer));
        return key;
    }

    void Append(Entry entry)
    {
        if (!m_list) m_list = std::make_shared<List>();
        EraseDeadEntries(*m_list);
        m_list->entries.push_back(std::move(entry));
    }

    bool RemoveLast(const Object* subscriber, const Key& key)
    {
        if (!m_list) return false;
        auto& entries = m_list->entries;
        for (size_t i = entries.size(); i-- > 0;)
            if (!entries[i].removed && entries[i].subscriber == subscriber && entries[i].key == key) {
                entries[i].removed = true;
                EraseDeadEntries(*m_list);
                return true;
            }
        return false;
    }

    static void EraseDeadEntries(List& list)
    {
        if (list.activeCalls == 0) std::erase_if(list.entries, [](const Entry& entry) { return !entry.IsLive(); });
    }

    std::shared_ptr<List> m_list;
};
