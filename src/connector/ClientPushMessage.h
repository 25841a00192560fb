#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <string>
#include <string_view>

namespace OstrelConnector {

// A message that the backend sends by itself, through the device's push service.
struct ClientPushMessage : AnyRecord {
    std::string Type;
    VIRTUAL_FIELDS(ClientPushMessage, AnyRecord, ("type", Type))

    std::string ToString() const { return "ClientPushMessage{Type=" + Type + "}"; }

    // Returns an empty message of the class that the type stands for, or null if the type is unknown.
    static std::shared_ptr<ClientPushMessage> MakeForStringType(std::string_view type);
};

// Tells the client that data which it may be watching have changed.
struct NotifyObservableMessage : ClientPushMessage {
    std::string ObservablePathAsString; // "chats/chatThread/4711"
    VIRTUAL_FIELDS(NotifyObservableMessage, ClientPushMessage, ("observablePath", ObservablePathAsString))
};

} // namespace OstrelConnector
