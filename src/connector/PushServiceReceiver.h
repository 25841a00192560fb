#pragma once

#include "connector/ClientPushHandler.h"

#include <map>
#include <string>

namespace OstrelConnector {

// Picks the backend's messages out of all that the device's push service brings.
class ClientPushReceiver {
public:
    explicit ClientPushReceiver(OstrelConnector::ClientPushHandler& handler) : ClientPushHandler(&handler) {}
    virtual ~ClientPushReceiver() = default;

    OstrelConnector::ClientPushHandler* ClientPushHandler;
};

class PushServiceReceiver : public ClientPushReceiver {
public:
    using ClientPushReceiver::ClientPushReceiver;

    // Throws when a message of the backend can't be read.
    void OnPushServiceMessage(const std::map<std::string, std::string>& data);
};

} // namespace OstrelConnector
