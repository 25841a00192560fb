#pragma once

#include "connector/IPersistence.h"
#include "connector/OstrelCache.h"
#include "connector/QueueExecutor.h"

#include <memory>

namespace OstrelConnector {
class ClientPushHandler;
}

// The connector's objects, which `KestrinHost` owns. All are null while there is no host.
class Methods {
public:
    static OstrelConnector::QueueExecutor* QueueExecutor();
    static std::shared_ptr<OstrelConnector::IPersistence> Persistence();
    static OstrelConnector::OstrelCache* Cache();
    static OstrelConnector::ClientPushHandler* ClientPushHandler();
};

// Pass this as `limitedRetries` to `QueueExecutor::QueueRequest` if a player waits for the answer: after some tries the
// request is given up, and its receiver gets an error.
inline constexpr bool LimitedRetries = true;
