#include "realtime/room/RoomListeners.h"

#include "platform/log/Debug.h"

namespace OstrelRTP {

bool RoomListeners::Deliver(const std::string& key, std::span<const uint8_t> bytes) const
{
    const auto found = m_listeners.find(key);
    if (found == m_listeners.end()) return false;
    const auto listeners = found->second; // a copy: listeners that are added by a listener wait for the next call
    for (const auto& listener : listeners) {
        if (!listener->IsLive()) continue;
        try {
            listener->Receive(bytes);
        } catch (const std::exception& error) {
            Debug::LogException(error);
        }
    }
    return true;
}

} // namespace OstrelRTP
