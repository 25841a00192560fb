#pragma once

#include "connector/ClientPushMessage.h"
#include "platform/objects/Object.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <string_view>
#include <typeindex>
#include <vector>

namespace OstrelConnector {

// Passes the backend's push messages to the listeners for their class.
class ClientPushHandler : public Object {
public:
    using ListenerId = uint64_t;
    using MessageListener = std::function<void(const ClientPushMessage& message)>;

    // Returns the id for `DeregisterListener`.
    template <std::derived_from<ClientPushMessage> T>
    ListenerId RegisterListener(std::function<void(const T& message)> listener)
    {
        return RegisterListener(typeid(T), [listener = std::move(listener)](const ClientPushMessage& message) {
            listener(dynamic_cast<const T&>(message));
        });
    }
    ListenerId RegisterListener(std::type_index messageClass, MessageListener listener);
    void DeregisterListener(ListenerId id);

    // Throws a JsonError if the payload can't be read. A message of an unknown type is only logged.
    void ProcessMessage(std::string_view type, std::string_view payload);

private:
    struct Listener {
        ListenerId id;
        MessageListener call;
    };
    std::map<std::type_index, std::vector<Listener>> m_listeners;
    ListenerId m_lastId = 0;
};

} // namespace OstrelConnector
