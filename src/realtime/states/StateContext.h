#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Ref.h"
#include "platform/objects/WorldValue.h"
#include "realtime/connection/Connection.h"
#include "realtime/connection/ConnectionParameters.h"
#include "realtime/connection/RtpConfiguration.h"
#include "realtime/room/RoomHandler.h"
#include "realtime/room/RoomServerInfoModel.h"
#include "realtime/states/State.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace OstrelConnector {
class QueueExecutor;
struct User;
} // namespace OstrelConnector

namespace OstrelRTP {

class SynchronizedMessageHandler;
class TimeoutContext;

// The state machine of one life cycle, and what its states share. For the main thread only.
class StateContext : public std::enable_shared_from_this<StateContext>, public MessageHandler {
public:
    using MatchingParameters = std::map<std::string, std::string>;
    using MakeConnection = std::function<std::shared_ptr<Connection>(const ConnectionParameters&)>;

    // Must be held by a shared_ptr. `host` runs its timers.
    StateContext(Component& host, OstrelConnector::QueueExecutor& queueExecutor, std::string gameType, std::string tag,
                 MatchingParameters matchingParameters, RtpConfiguration configuration);
    ~StateContext() override;

    void StartMatching();
    void ChallengeFriend(int64_t friendUserId);
    void AcceptChallenge(int64_t challengerUserId);
    void DeclineChallenge(int64_t challengerUserId);
    // Called once a frame: passes on what the connection's threads have reported.
    void Pump();
    void OnPauseChanged(bool paused);
    void Abort();           // ends the life cycle, unless it is over already
    bool IsAborted() const; // also true after an error, or the match's usual end

    // Creates the state, and enters it at once unless the life cycle is over. When this function returns, a later
    // state may already have replaced the new one.
    template <class NewState, class... Arguments>
    void SetCurrentState(Arguments&&... arguments)
    {
        EnterState(std::make_shared<NewState>(std::forward<Arguments>(arguments)...));
    }
    std::shared_ptr<const State> GetCurrentState() const { return m_currentState; }
    std::shared_ptr<const State> GetPreviousState() const { return m_previousState; }
    ProcessState GetProcessState() const { return m_currentState->GetProcessState(); }

    // Calls `callback` after that many seconds, unless another state is current by then.
    void Schedule(std::function<void(StateContext&)> callback, float seconds);
    // Counts an error. Returns true from the third one of a life cycle on.
    bool ErrorStrike() { return ++m_strikeCount > 2; }

    // Replaces the current connection. Nothing from the old one reaches a state any more.
    void ConnectTo(const ConnectionParameters& server);
    void CloseCurrentConnection();
    const Connection& GetCurrentConnection() const { return *m_currentConnection; }
    void ReceivedMessage(Message message) override;
    void OnStateChange(ConnectionState state) override;

    // Returns the tries and the time-out that the states of one class share. The first call creates them from
    // `builtIn`, unless the server has configured others.
    TimeoutContext& GetTimeoutContext(std::string_view stateClass, TimeoutConfiguration builtIn);

    RoomHandler& GetRoomHandler() { return m_roomHandler; }

    // The match's language, from the matching parameters.
    std::string GetLanguage() const;

    // Makes connections over TCP, unless a test has replaced it.
    static const WorldValue<MakeConnection> ConnectionMaker;

    OstrelConnector::QueueExecutor& queueExecutor;
    const std::string gameType;
    const std::string tag; // of the deployment, sent to the backend
    const MatchingParameters matchingParameters;
    ConnectionParameters matchServer; // as the backend has named it
    std::optional<RoomServerInfoModel> roomServerInfo;
    std::shared_ptr<OstrelConnector::User> opponent;

private:
    void EnterState(std::shared_ptr<State> state);
    void ReplaceConnection(std::shared_ptr<Connection> connection);
    void ReadLatencyLater();

    Ref<Component> m_host;
    const RtpConfiguration m_configuration;
    std::shared_ptr<State> m_previousState;
    std::shared_ptr<State> m_currentState;
    std::shared_ptr<Connection> m_currentConnection;
    std::shared_ptr<SynchronizedMessageHandler> m_messageHandler;
    std::vector<std::shared_ptr<Connection>> m_closingConnections; // until their threads have ended
    RoomHandler m_roomHandler;
    std::map<std::string, TimeoutContext, std::less<>> m_timeoutContexts;
    std::map<std::string, std::shared_ptr<ConnectionContext>, std::less<>> m_connectionContexts;
    int m_strikeCount = 0;
    int m_averageLatency = 0; // milliseconds, of all readings
    int m_latencyReadings = 0;
};

} // namespace OstrelRTP
