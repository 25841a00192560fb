/*
 * Plays the part of the room within the process: states are kept as bytes in a map, and a write
 * passes through `ProcessStateUpdate`, which a subclass can override to change what is stored.
 * `UpdateState` stores before it calls the listeners, so a listener that reads the state finds the
 * new value. Broadcasts go straight to the listeners and aren't stored.
 */
#include "realtime/room/EmulatedRoomHandler.h"

#include "realtime/connection/TickUtil.h"

namespace OstrelRTP {

void EmulatedRoomHandler::UpdateState(const std::string& stateKey, const IProtoObject& state)
{
    UpdateStateQuietly(stateKey, state);
    // A copy, since a listener may write the state again.
    const std::vector<uint8_t> bytes = m_currentState.at(stateKey);
    // Delivers what `ProcessStateUpdate` returned, which may differ from the bytes of `state`.
    m_stateListeners.Deliver(stateKey, bytes);
}

void EmulatedRoomHandler::UpdateStates(const std::vector<StatePair>& states)
{
    // The listeners to one state run before the next is written, so they still see the old value
    // of later ones.
    for (const auto& [stateKey, state] : states)
        UpdateState(stateKey, state);
}

void EmulatedRoomHandler::UpdateStateQuietly(const std::string& stateKey, const IProtoObject& state)
{
    m_currentState.insert_or_assign(stateKey, ProcessStateUpdate(stateKey, state.ToBytes()));
}

void EmulatedRoomHandler::Broadcast(const std::string& broadcastKey, const IProtoObject& broadcast, bool excludeMyself)
{
    if (!excludeMyself) m_broadcastListeners.Deliver(broadcastKey, broadcast.ToBytes());
}

std::vector<std::string> EmulatedRoomHandler::StateKeys() const
{
    std::vector<std::string> keys;
    for (const auto& [key, bytes] : m_currentState)
        keys.push_back(key);
    return keys;
}

int64_t EmulatedRoomHandler::GetCurrentRoomTime() const { return TickUtil::GetCurrentGlobalTick(); }

const std::vector<uint8_t>* EmulatedRoomHandler::FindState(const std::string& stateKey) const
{
    const auto found = m_currentState.find(stateKey);
    return found == m_currentState.end() ? nullptr : &found->second;
}

std::vector<uint8_t> EmulatedRoomHandler::ProcessStateUpdate(const std::string& stateKey,
                                                             std::vector<uint8_t> stateBytes)
{
    return stateBytes;
}

} // namespace OstrelRTP
