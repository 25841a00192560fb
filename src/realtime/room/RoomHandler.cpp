/*
 * Translates between the room interface and the messages of a connection. Writing a state only
 * sends it: `m_currentState` changes when the room's own state data comes in, so until then a
 * reader gets the previous value. Outgoing messages all pass through `SendMessage`, which records
 * them in the recoverer and holds them back while `m_isInRoom` is false.
 * `OnConnectionReceivedMessage` hands incoming ones to the `Read` methods. Over a new connection,
 * `ReadInitialize` has to come first, since it takes over the states and then releases the
 * messages held back.
 */
#include "realtime/room/RoomHandler.h"

#include "platform/log/Debug.h"
#include "realtime/connection/TickUtil.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/room_generated.h"

namespace OstrelRTP {
namespace {

void Log(const std::string& text) { Debug::Log("RoomHandler: " + text); }
void LogWarning(const std::string& text) { Debug::LogWarning("RoomHandler: " + text); }

std::span<const uint8_t> Bytes(const flatbuffers::Vector<uint8_t>* data)
{
    // A field that is absent from the table is read as empty data. Otherwise the span points into
    // the message, and is valid only as long as its bytes.
    if (!data) return {};
    return {data->data(), data->size()};
}

} // namespace

void RoomHandler::RequestState() { SendMessage({MessageType::StateRequest, /*content=*/{}}); }

void RoomHandler::UpdateState(const std::string& stateKey, const IProtoObject& state)
{
    UpdateStates({{stateKey, state}});
}

void RoomHandler::UpdateStates(const std::vector<StatePair>& states)
{
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<ChildStateProto>> children;
    for (const auto& [key, state] : states) {
        const std::vector<uint8_t> data = state.ToBytes();
        constexpr int64_t NoCacheKey = 0; // only the room gives its states cache keys
        children.push_back(CreateChildStateProtoDirect(builder, key.c_str(), NoCacheKey, &data));
    }
    // All the states travel in one message, so the recoverer also counts them as one.
    SendMessage({MessageType::StateUpdate, FinishTable(builder, CreateStateProtoDirect(builder, &children))});
}

void RoomHandler::Broadcast(const std::string& broadcastKey, const IProtoObject& broadcast, bool excludeMyself)
{
    flatbuffers::FlatBufferBuilder builder;
    const std::vector<uint8_t> data = broadcast.ToBytes();
    const auto envelope = CreateSimpleProtoDirect(builder, broadcastKey.c_str(), &data);
    // The envelope is the same in both cases. Only the message type tells the room whether to send
    // the broadcast back to this client.
    SendMessage(
        {excludeMyself ? MessageType::BroadcastOthers : MessageType::Broadcast, FinishTable(builder, envelope)});
}

void RoomHandler::SendMessage(Message message)
{
    // Recorded even when it can't be sent yet, and before the next line moves the content away.
    m_messageRecoverer.PutMessage(message);
    if (m_isInRoom) m_sendRoomMessage(std::move(message)); // otherwise `ReadInitialize` sends it
}

std::vector<std::string> RoomHandler::StateKeys() const
{
    std::vector<std::string> keys;
    for (const auto& [key, state] : m_currentState)
        keys.push_back(key);
    return keys;
}

int64_t RoomHandler::GetCurrentRoomTime() const
{
    // With a local tick of 5000 and an offset of 200, the room time is 5200. Until an offset is
    // set it is 0, and the room time equals the local tick.
    return TickUtil::GetCurrentGlobalTick() + m_serverTickOffsetToLocalGlobalTick;
}

const std::vector<uint8_t>* RoomHandler::FindState(const std::string& stateKey) const
{
    const auto found = m_currentState.find(stateKey);
    return found == m_currentState.end() ? nullptr : &found->second.data;
}

void RoomHandler::OnConnectionReceivedMessage(const Message& message)
{
    switch (message.type) {
    case MessageType::RoomInitialize:
        return ReadInitialize(message);
    case MessageType::RoomClosed: // brings the last states
    case MessageType::StateData:
        // The table refers to the bytes of `message`, which therefore has to stay unchanged until
        // the listeners have returned.
        return ReadStateData(ReadTable<StateProto>(message.content));
    case MessageType::RoomStatus:
        return ReadRoomStatus(message);
    case MessageType::RoomPlayerHandle: // how many of this client's messages the room has received
        return ReadPlayerHandle(message);
    case MessageType::Broadcast:
    case MessageType::BroadcastOthers:
        return ReadBroadcast(message);
    default:
        return;
    }
}

void RoomHandler::ReadInitialize(const Message& message)
{
    const auto& initialize = ReadTable<RoomInitializeProto>(message.content);
    // Checked before anything is changed, so after the exception the states are as before and
    // messages are still held back.
    if (!initialize.CurrentState() || !initialize.CurrentPlayerHandle())
        throw std::runtime_error("the room has started without its states or its count of messages");
    // Listeners run in here while `m_isInRoom` may still be false. What they send then is only
    // recorded, before the recoverer is asked below for the missing messages.
    ReadStateData(*initialize.CurrentState());
    const int received = initialize.CurrentPlayerHandle()->ReceivedMessages();
    std::vector<Message> missingMessages = m_messageRecoverer.RecoverAfterDisconnect(received);
    // Must be set before the loop, or `SendMessage` would only record the missing messages again
    // and not send them.
    m_isInRoom = true;
    for (Message& missing : missingMessages)
        SendMessage(std::move(missing));
}

void RoomHandler::ReadStateData(const StateProto& states)
{
    if (!states.ChildStates()) return;
    for (const ChildStateProto* child : *states.ChildStates()) {
        const std::string key = flatbuffers::GetString(child->Key());
        Log("received state update " + key);
        // Compared before the new state is stored, since storing overwrites the old cache key. If
        // key 7 is stored and 7 arrives, the state counts as unchanged; if 8 arrives, or nothing
        // is stored, the listeners are called.
        const auto stored = m_currentState.find(key);
        // The room gives a state another cache key after each change.
        const bool changed = stored == m_currentState.end() || stored->second.cacheKey != child->CacheKey();
        const std::span<const uint8_t> data = Bytes(child->Data());
        // For the listeners, which may cause the stored state to be replaced.
        const std::vector<uint8_t> copy(data.begin(), data.end());
        // Stored before the delivery, so that a listener which asks for the current state gets the
        // new one. The data is replaced even if the cache key is the same.
        m_currentState.insert_or_assign(key, ReceivedState{child->CacheKey(), copy});
        // Usual after a reconnection, when the room sends all its states again: listeners have
        // already had this one.
        if (!changed) {
            const std::string cacheKey = std::to_string(child->CacheKey());
            LogWarning("received a state update '" + key + "' that had a identical cache key (" + cacheKey +
                       ") to the one that already exist (" + cacheKey + ") in the cache");
        } else if (!m_stateListeners.Deliver(key, copy)) {
            Log("received a state update '" + key + "' that had no listeners");
        }
    }
}

void RoomHandler::ReadBroadcast(const Message& message)
{
    const auto& envelope = ReadTable<SimpleProto>(message.content);
    const std::span<const uint8_t> data = Bytes(envelope.Data());
    // Unlike a state, a broadcast isn't kept: if the key has no listener at this moment, it is
    // lost.
    m_broadcastListeners.Deliver(flatbuffers::GetString(envelope.Key()), std::vector(data.begin(), data.end()));
}

void RoomHandler::ReadRoomStatus(const Message& message)
{
    const auto& status = ReadTable<RoomStatusProto>(message.content);
    // Starts an empty list, so players that the new status doesn't name disappear. From here on
    // `GetRoomStatus` returns a value, even if the message has no players.
    m_currentRoomStatus.emplace();
    if (!status.Players()) return;
    for (const PlayerStatusProto* player : *status.Players())
        m_currentRoomStatus->playerStatuses.push_back({flatbuffers::GetString(player->PlayerId()),
                                                       static_cast<ConnectionStatus>(player->ConnectionStatus()),
                                                       player->ConnectionLatency()});
}

void RoomHandler::ReadPlayerHandle(const Message& message)
{
    const auto& handle = ReadTable<RoomPlayerHandleProto>(message.content);
    // The same count that `ReadInitialize` gets after a reconnection, here reported while the
    // connection is in use.
    m_messageRecoverer.UpdateServerMessageCounter(handle.ReceivedMessages());
}

} // namespace OstrelRTP
