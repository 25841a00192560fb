#pragma once

#include "realtime/connection/Message.h"
#include "realtime/connection/MessageRecoverer.h"
#include "realtime/room/IRoomHandler.h"

#include <functional>
#include <map>

namespace OstrelRTP {

struct StateProto;

// A room on a server. After a reconnection, the server sends all states again, but the listeners get only those that
// have changed. This class then sends again the messages that the server has missed.
class RoomHandler : public IRoomHandler {
public:
    using SendRoomMessage = std::function<void(Message)>;
    explicit RoomHandler(SendRoomMessage sendRoomMessage) : m_sendRoomMessage(std::move(sendRoomMessage)) {}

    void RequestState() override;
    void UpdateState(const std::string& stateKey, const IProtoObject& state) override;
    void UpdateStates(const std::vector<StatePair>& states) override;
    void Broadcast(const std::string& broadcastKey, const IProtoObject& broadcast, bool excludeMyself) override;
    std::optional<RoomStatus> GetRoomStatus() const override { return m_currentRoomStatus; }
    std::vector<std::string> StateKeys() const override;
    int64_t GetCurrentRoomTime() const override;

    // The following are called by the states of the life cycle.
    void OnConnectionReceivedMessage(const Message& message);
    // From now on, messages wait until the room has told over the new connection how many it has received.
    void OnConnectionReplaced() { m_isInRoom = false; }
    void UpdateServerTickOffsetToLocalGlobalTick(int64_t offset) { m_serverTickOffsetToLocalGlobalTick = offset; }

protected:
    const std::vector<uint8_t>* FindState(const std::string& stateKey) const override;

private:
    struct ReceivedState {
        int64_t cacheKey;
        std::vector<uint8_t> data;
    };

    void SendMessage(Message message);
    void ReadInitialize(const Message& message);
    void ReadStateData(const StateProto& states);
    void ReadBroadcast(const Message& message);
    void ReadRoomStatus(const Message& message);
    void ReadPlayerHandle(const Message& message);

    std::map<std::string, ReceivedState> m_currentState;
    std::optional<RoomStatus> m_currentRoomStatus;
    SendRoomMessage m_sendRoomMessage;
    MessageRecoverer m_messageRecoverer;
    bool m_isInRoom = false; // whether the room has answered over the current connection
    int64_t m_serverTickOffsetToLocalGlobalTick = 0;
};

} // namespace OstrelRTP
