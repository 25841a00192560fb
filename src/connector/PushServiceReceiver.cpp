/*
 * Picks the backend's messages out of the push data by a marker entry and hands their type and
 * payload to the handler.
 */
#include "connector/PushServiceReceiver.h"

#include "platform/log/Debug.h"

namespace OstrelConnector {

void PushServiceReceiver::OnPushServiceMessage(const std::map<std::string, std::string>& data)
{
    const auto marker = data.find("ostrel.type");
    if (marker == data.end() || marker->second != "ostrel.client.push") return;
    const auto type = data.find("ostrel.client.push.type");
    const auto payload = data.find("ostrel.client.push.payload");
    // A marked message that lacks either entry is dropped without a log line.
    if (type == data.end() || payload == data.end()) return;
    Debug::Log("client push type=" + type->second); // not the payload, which is private
    ClientPushHandler->ProcessMessage(type->second, payload->second);
}

} // namespace OstrelConnector
