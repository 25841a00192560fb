#include "services/analytics/OstrelEvents.h"

#include "connector/QueueExecutor.h"
#include "connector/UserRequests.h"
#include "services/Methods.h"

void OstrelEvents::LogCustomEvent(const std::string& eventName,
                                  const std::vector<std::pair<std::string, std::string>>& values)
{
    auto* queue = Methods::QueueExecutor();
    if (!queue) return;
    OstrelConnector::RequestRegisterCustomEvent request;
    request.eventName = eventName;
    for (const auto& [key, value] : values)
        request.TrackVar(key, OptionalText(value));
    queue->QueueRequest(std::move(request));
}
