#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <string>
#include <string_view>

namespace OstrelConnector {

// What the backend tells the client unasked, through the device's push messages.
struct ClientPushMessage : AnyRecord {
    std::string Type;
    VIRTUAL_FIELDS(ClientPushMessage, AnyRecord, ("type", Type))

    std::string ToString() const { return "ClientPushMessage{Type=" + Type + "}"; }

    // A new message of the class that the type name stands for; null for an unknown one.
    static std::shared_ptr<ClientPushMessage> MakeForStringType(std::string_view type);
};

// Something has changed that the client may be watching.
struct NotifyObservableMessage : ClientPushMessage {
    std::string ObservablePathAsString; // "chats/chatThread/4711"
    VIRTUAL_FIELDS(NotifyObservableMessage, ClientPushMessage, ("observablePath", ObservablePathAsString))
};

} // namespace OstrelConnector
