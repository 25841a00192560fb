#pragma once

#include "realtime/room/IProtoObject.h"
#include "realtime/room/RoomListeners.h"
#include "realtime/room/RoomStatus.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace OstrelRTP {

struct StatePair {
    std::string stateKey;
    const IProtoObject& state;
};

// The room in which a match takes place: keyed states that all members share, broadcasts between them, and one clock.
// For the main thread only.
class IRoomHandler {
public:
    virtual ~IRoomHandler() = default;

    // Asks the room to send its states again.
    virtual void RequestState() = 0;
    // Writes the state into the room, which may change it. The state listeners get the result.
    virtual void UpdateState(const std::string& stateKey, const IProtoObject& state) = 0;
    virtual void UpdateStates(const std::vector<StatePair>& states) = 0;
    virtual void Broadcast(const std::string& broadcastKey, const IProtoObject& broadcast, bool excludeMyself) = 0;

    // Returns a copy, or nothing if the room has no such state.
    template <class T>
    std::optional<T> GetCurrentState(const std::string& stateKey) const
    {
        const std::vector<uint8_t>* bytes = FindState(stateKey);
        if (!bytes) return {};
        std::optional<T> state(std::in_place);
        state->FromBytes(*bytes);
        return state;
    }
    template <class T>
    T GetCurrentState(const std::string& stateKey, T otherwise) const
    {
        return GetCurrentState<T>(stateKey).value_or(std::move(otherwise));
    }

    // Returns nothing until the room has sent its status.
    virtual std::optional<RoomStatus> GetRoomStatus() const = 0;
    std::optional<PlayerStatus> GetPlayerStatus(const std::string& playerId) const;
    virtual std::vector<std::string> StateKeys() const = 0;

    // The listener is a method like `void OnGameState(const GameState&)`. It is removed when its object is destroyed.
    template <class Subscriber, class Method>
    void AddBroadcastListener(const std::string& key, Subscriber* subscriber, Method method)
    {
        m_broadcastListeners.Add(key, subscriber, method);
    }
    template <class Subscriber, class Method>
    void RemoveBroadcastListener(const std::string& key, Subscriber* subscriber, Method method)
    {
        m_broadcastListeners.Remove(key, subscriber, method);
    }
    template <class Subscriber, class Method>
    void AddStateListener(const std::string& key, Subscriber* subscriber, Method method)
    {
        m_stateListeners.Add(key, subscriber, method);
    }
    template <class Subscriber, class Method>
    void RemoveStateListener(const std::string& key, Subscriber* subscriber, Method method)
    {
        m_stateListeners.Remove(key, subscriber, method);
    }

    // Milliseconds of the clock that all members share.
    virtual int64_t GetCurrentRoomTime() const = 0;

protected:
    virtual const std::vector<uint8_t>* FindState(const std::string& stateKey) const = 0;

    RoomListeners m_stateListeners;
    RoomListeners m_broadcastListeners;
};

} // namespace OstrelRTP
