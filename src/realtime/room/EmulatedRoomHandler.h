#pragma once

#include "realtime/room/IRoomHandler.h"

#include <map>

namespace OstrelRTP {

// A room on this device, for matches without a server. The listeners are called at once, within the call that writes.
class EmulatedRoomHandler : public IRoomHandler {
public:
    EmulatedRoomHandler() = default;
    explicit EmulatedRoomHandler(RoomStatus roomStatus) : m_currentRoomStatus(std::move(roomStatus)) {}

    void RequestState() override {} // no state can get lost on the way
    void UpdateState(const std::string& stateKey, const IProtoObject& state) override;
    void UpdateStates(const std::vector<StatePair>& states) override;
    // Writes the state without calling the listeners.
    void UpdateStateQuietly(const std::string& stateKey, const IProtoObject& state);
    // With `excludeMyself` nobody gets the broadcast, since there are no other members.
    void Broadcast(const std::string& broadcastKey, const IProtoObject& broadcast, bool excludeMyself) override;
    std::optional<RoomStatus> GetRoomStatus() const override { return m_currentRoomStatus; }
    std::vector<std::string> StateKeys() const override;
    int64_t GetCurrentRoomTime() const override;

protected:
    const std::vector<uint8_t>* FindState(const std::string& stateKey) const override;
    // Returns what the room stores when a state is written into it.
    virtual std::vector<uint8_t> ProcessStateUpdate(const std::string& stateKey, std::vector<uint8_t> stateBytes);

private:
    std::map<std::string, std::vector<uint8_t>> m_currentState;
    RoomStatus m_currentRoomStatus;
};

} // namespace OstrelRTP
