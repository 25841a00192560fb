#pragma once

#include "connector/IPersistence.h"
#include "connector/OstrelCache.h"
#include "connector/QueueExecutor.h"

#include <memory>

namespace OstrelConnector {
class ClientPushHandler;
}

// The connector's objects, as `KestrinHost` holds them. All are null while there is no host.
class Methods {
public:
    static OstrelConnector::QueueExecutor* QueueExecutor();
    static std::shared_ptr<OstrelConnector::IPersistence> Persistence();
    static OstrelConnector::OstrelCache* Cache();
    static OstrelConnector::ClientPushHandler* ClientPushHandler();
};

// For `QueueRequest`, when a player waits for the answer before a screen: after three tries there is none.
inline constexpr bool PlayerWaits = true;
