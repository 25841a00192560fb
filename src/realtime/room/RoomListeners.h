#pragma once

#include "platform/objects/Event.h"
#include "realtime/room/IProtoObject.h"

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <typeindex>
#include <vector>

namespace OstrelRTP {

// The listeners to a room's states or broadcasts, by key. A listener is a method whose parameter is an `IProtoObject`.
// It is removed when its object is destroyed. If a listener throws, or can't read the bytes, the others are called all
// the same.
class RoomListeners {
public:
    template <class Subscriber, class Class, class Parameter>
    void Add(const std::string& key, Subscriber* subscriber, void (Class::*method)(Parameter))
    {
        auto listener = std::make_shared<Listener<std::remove_cvref_t<Parameter>>>();
        listener->event.Add(subscriber, method);
        std::erase_if(m_listeners[key], [](const auto& entry) { return !entry->IsLive(); });
        m_listeners[key].push_back(std::move(listener));
    }

    // Removes all registrations of this object's method.
    template <class Subscriber, class Class, class Parameter>
    void Remove(const std::string& key, Subscriber* subscriber, void (Class::*method)(Parameter))
    {
        const auto found = m_listeners.find(key);
        if (found == m_listeners.end()) return;
        for (const auto& entry : found->second)
            if (auto* listener = dynamic_cast<Listener<std::remove_cvref_t<Parameter>>*>(entry.get()))
                listener->event.Remove(subscriber, method);
    }

    // Returns false if the key has never had a listener.
    bool Deliver(const std::string& key, std::span<const uint8_t> bytes) const;

private:
    struct AnyListener {
        virtual ~AnyListener() = default;
        virtual bool IsLive() const = 0;
        virtual void Receive(std::span<const uint8_t> bytes) const = 0;
    };

    template <class T>
    struct Listener : AnyListener {
        Event<const T&> event; // of one subscriber
        bool IsLive() const override { return event.HasSubscribers(); }
        void Receive(std::span<const uint8_t> bytes) const override
        {
            T object;
            object.FromBytes(bytes);
            event(object);
        }
    };

    std::map<std::string, std::vector<std::shared_ptr<AnyListener>>> m_listeners;
};

} // namespace OstrelRTP
