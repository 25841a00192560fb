/*
 * Turns the type and JSON payload of a push message into a record, and passes it to the listeners
 * registered for exactly that class. Ids come from one counter for all classes, so an id alone is
 * enough to deregister. A broken payload throws to the caller, while an exception from a listener
 * is only logged, so that the remaining listeners still get the message.
 */
#include "connector/ClientPushHandler.h"

#include "platform/log/Debug.h"

#include <algorithm>

namespace OstrelConnector {

std::shared_ptr<ClientPushMessage> ClientPushMessage::MakeForStringType(std::string_view type)
{
    // A new message class needs a line here, or `ProcessMessage` logs its type and drops it.
    if (type == "NOTIFY_OBSERVABLE") return std::make_shared<NotifyObservableMessage>();
    return nullptr;
}

ClientPushHandler::ListenerId ClientPushHandler::RegisterListener(std::type_index messageClass,
                                                                  MessageListener listener)
{
    m_listeners[messageClass].push_back({++m_lastId, std::move(listener)});
    return m_lastId;
}

void ClientPushHandler::DeregisterListener(ListenerId id)
{
    // The id doesn't tell the class, so each list is searched. An unknown id removes nothing.
    for (auto& [messageClass, listeners] : m_listeners)
        std::erase_if(listeners, [&](const Listener& listener) { return listener.id == id; });
}

void ClientPushHandler::ProcessMessage(std::string_view type, std::string_view payload)
{
    const std::shared_ptr<ClientPushMessage> message = ClientPushMessage::MakeForStringType(type);
    if (!message) {
        Debug::LogWarning("processmessage failed, type=" + std::string(type) + " could not be parsed.");
        return;
    }
    std::string error;
    const std::optional<JsonValue> json = JsonValue::Parse(payload, &error);
    if (!json) throw JsonError(JsonValue(), error); // names no value, since the whole payload is at fault
    message->ReadRecord(*json);

    // `typeid` of this reference yields the class that was made, such as
    // `NotifyObservableMessage`. A listener registered for the base class isn't called.
    const ClientPushMessage& received = *message;
    // Stays a reference, so that the check in the loop sees the current list. A `std::map` doesn't
    // move its entries when a listener registers for another class.
    const std::vector<Listener>& registered = m_listeners[typeid(received)];
    const std::vector<Listener> listeners = registered; // a copy, since a listener may change the list
    if (listeners.empty()) {
        Debug::LogWarning("got message=" + message->ToString() + " but no listeners are listening to that message");
        return;
    }
    for (const Listener& listener : listeners) {
        // Skips a listener that an earlier one has deregistered.
        if (std::ranges::find(registered, listener.id, &Listener::id) == registered.end()) continue;
        try {
            listener.call(*message);
        } catch (const std::exception& exception) {
            Debug::LogException(exception);
        }
    }
    Debug::Log("sent message=" + message->ToString() + " to " + std::to_string(listeners.size()) + " listeners");
}

} // namespace OstrelConnector
