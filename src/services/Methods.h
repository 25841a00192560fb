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

// The argument `limitedRetries` of `QueueRequest`, for requests whose answer a player is waiting for.
inline constexpr bool PlayerWaits = true;
