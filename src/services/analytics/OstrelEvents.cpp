/*
 * Turns each game event into one backend request and hands it to the queue from
 * `Methods::QueueExecutor`.
 */
#include "services/analytics/OstrelEvents.h"

#include "connector/QueueExecutor.h"
#include "connector/UserRequests.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"

void OstrelEvents::LogCustomEvent(const std::string& eventName,
                                  const std::vector<std::pair<std::string, std::string>>& values)
{
    auto* queue = Methods::QueueExecutor();
    // With no queue the event is dropped, not kept for a later try.
    if (!queue) return;
    OstrelConnector::RequestRegisterCustomEvent request;
    request.eventName = eventName;
    for (const auto& [key, value] : values)
        request.TrackVar(key, OptionalText(value));
    queue->QueueRequest(std::move(request));
}

void OstrelEvents::LogEvent(int32_t eventId, const std::string& screen, const std::string& element,
                            const std::string& value)
{
    auto* queue = Methods::QueueExecutor();
    if (!queue) return;
    OstrelConnector::RequestRegisterEvents request;
    request.header = "ts,eventId,screen,element,value"; // the columns of `events`; "ts" is the time
    // The values must keep the order of the header's columns: event 7 on screen "shop" with
    // element "buy" and value "2" gives the time, then ",7,shop,buy,2".
    request.events = {std::to_string(Time::UtcNow()) + "," + std::to_string(eventId) + "," + screen + "," + element +
                      "," + value};
    queue->QueueRequest(std::move(request));
}
