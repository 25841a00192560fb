#pragma once

#include "connector/ClientPushHandler.h"

#include <map>
#include <string>

namespace OstrelConnector {

// Base of what receives the backend's push messages, and passes them to a handler.
class ClientPushReceiver {
public:
    explicit ClientPushReceiver(OstrelConnector::ClientPushHandler& handler) : ClientPushHandler(&handler) {}
    virtual ~ClientPushReceiver() = default;

    OstrelConnector::ClientPushHandler* ClientPushHandler;
};

// Gets everything from the device's push service, and picks out the backend's messages.
class PushServiceReceiver : public ClientPushReceiver {
public:
    using ClientPushReceiver::ClientPushReceiver;

    // Throws if a message of the backend can't be read.
    void OnPushServiceMessage(const std::map<std::string, std::string>& data);
};

} // namespace OstrelConnector
