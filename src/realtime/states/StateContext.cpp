/*
 * Drives one life cycle: holds the current state, the current connection and what outlasts both.
 * An entry method such as StartMatching sets the first state. From then on, messages and
 * connection changes delivered by Pump, timers and pauses go to the current state, which can
 * answer by setting the next one. EnterState is the one place where the state changes, and
 * ReplaceConnection the one where the connection does. The latency averaged here feeds the
 * timeouts of both.
 */
#include "realtime/states/StateContext.h"

#include "platform/log/Debug.h"
#include "realtime/connection/ConnectionContext.h"
#include "realtime/connection/DummyConnection.h"
#include "realtime/connection/SocketTcpConnection.h"
#include "realtime/connection/SynchronizedMessageHandler.h"
#include "realtime/states/ChallengeStates.h"
#include "realtime/states/MatchMakingStates.h"
#include "realtime/states/RoomStates.h"
#include "realtime/states/SxErrorState.h"
#include "realtime/states/TimeoutContext.h"

namespace OstrelRTP {
namespace {

constexpr float SecondsBetweenLatencyReadings = 2;

template <class Configuration>
std::optional<Configuration> Find(const std::map<std::string, Configuration>& configurations, std::string_view name)
{
    const auto found = configurations.find(std::string(name));
    if (found == configurations.end()) return {};
    return found->second;
}

} // namespace

const WorldValue<StateContext::MakeConnection> StateContext::ConnectionMaker{
    [](const ConnectionParameters& server) { return std::make_shared<SocketTcpConnection>(server); }};

// The dummy keeps m_currentConnection from being null before the first ConnectTo. The room
// handler's callback looks the connection up at each call, so it sends over whichever is current
// then. No timer can start here, because weak_from_this is still empty during construction.
StateContext::StateContext(Component& host, OstrelConnector::QueueExecutor& queueExecutor, std::string gameType,
                           std::string tag, MatchingParameters matchingParameters, RtpConfiguration configuration)
    : queueExecutor(queueExecutor),
      gameType(std::move(gameType)),
      tag(std::move(tag)),
      matchingParameters(std::move(matchingParameters)),
      m_host(host),
      m_configuration(std::move(configuration)),
      m_currentConnection(std::make_shared<DummyConnection>()),
      m_messageHandler(std::make_shared<SynchronizedMessageHandler>(*this)),
      m_roomHandler([this](Message message) { m_currentConnection->SendMessage(std::move(message)); })
{
}

// Defined here because the header only declares TimeoutContext, and destroying the map of them
// needs the complete type.
StateContext::~StateContext() = default;

void StateContext::StartMatching() { SetCurrentState<S1GetMatchServerState>(); }
void StateContext::ChallengeFriend(int64_t friendUserId) { SetCurrentState<S1SendChallengeState>(friendUserId); }
void StateContext::AcceptChallenge(int64_t challengerUserId)
{
    SetCurrentState<S1AcceptChallengeState>(challengerUserId);
}
void StateContext::DeclineChallenge(int64_t challengerUserId)
{
    SetCurrentState<S1DeclineChallengeState>(challengerUserId);
}

void StateContext::Pump()
{
    std::erase_if(m_closingConnections, [](const auto& connection) { return connection->HasEnded(); });
    const auto handler = m_messageHandler; // keeps the handler alive if a state replaces it
    handler->Pump();
}

void StateContext::OnPauseChanged(bool paused)
{
    const auto state = m_currentState; // keeps the state alive if it enters the next one
    state->OnPauseChanged(*this, paused);
}

// Needs a current state. After an error, nothing happens; after the usual end, EnterState ignores
// the new state and logs a warning.
void StateContext::Abort()
{
    if (GetProcessState() != ProcessState::Error) SetCurrentState<S7EndedState>();
}

// Whether the life cycle is over, for whatever reason.
bool StateContext::IsAborted() const
{
    // Before the first state this is false, which lets EnterState accept that state.
    return m_currentState && (GetProcessState() == ProcessState::Error || GetProcessState() == ProcessState::Ended);
}

void StateContext::EnterState(std::shared_ptr<State> state)
{
    const std::string name(state->GetClassName());
    if (IsAborted()) {
        Debug::LogWarning("Ignoring state change to " + name + " since context is set to " +
                          std::string(m_currentState->GetClassName()) + " which can't be changed.");
        return;
    }
    if (!m_currentState) ReadLatencyLater(); // only at the first state, since each reading causes the next
    Debug::Log("RtpLifeCycle: Going into state -> " + name);
    // Must come before the state's EnterState, which may set the next state or schedule a timer
    // for the current one. The parameter keeps the state alive meanwhile: if A enters B and B at
    // once enters C, m_previousState has already let go of A while A's code still runs.
    m_previousState = std::exchange(m_currentState, state);
    state->EnterState(*this);
}

// Compares the state object, not its class, so a timer of an earlier try does nothing once a new
// object of the same class is current. The weak pointers let the context and the state go before
// the timer fires. While the callback runs, both are locked, so it may use a captured pointer to
// its state.
void StateContext::Schedule(std::function<void(StateContext&)> callback, float seconds)
{
    if (!m_host) return;
    m_host->CallLater(seconds, [weakContext = weak_from_this(), weakState = std::weak_ptr(m_currentState),
                                callback = std::move(callback)] {
        const auto context = weakContext.lock();
        const auto state = weakState.lock();
        if (context && state && state == context->m_currentState) callback(*context);
    });
}

void StateContext::ReadLatencyLater()
{
    if (!m_host) return;
    m_host->CallLater(SecondsBetweenLatencyReadings, [weakContext = weak_from_this()] {
        const auto context = weakContext.lock();
        if (!context) return;
        if (context->m_currentConnection->GetState() == ConnectionState::Connected) {
            const int readings = ++context->m_latencyReadings;
            const int latency = static_cast<int>(context->m_currentConnection->GetLatency());
            // Running mean in whole milliseconds, with fractions dropped: readings of 50 and 61
            // give 50, then (61 + 50 * 1) / 2 = 55.
            context->m_averageLatency = (latency + context->m_averageLatency * (readings - 1)) / readings;
        }
        if (!context->IsAborted()) context->ReadLatencyLater();
    });
}

void StateContext::ConnectTo(const ConnectionParameters& server)
{
    // Comes before Connect, so that the new connection has its context and handler when it first
    // reports something.
    ReplaceConnection(ConnectionMaker.Get()(server));
    m_currentConnection->Connect();
}

void StateContext::CloseCurrentConnection() { ReplaceConnection(std::make_shared<DummyConnection>()); }

// The old handler is aborted first, so that the closing connection can't reach the states. Closing
// takes time, so the old connection moves to m_closingConnections, where Pump drops it after its
// end. The new connection gets a handler of its own, since the old one stays aborted.
void StateContext::ReplaceConnection(std::shared_ptr<Connection> connection)
{
    m_messageHandler->Abort();
    m_roomHandler.OnConnectionReplaced();
    m_currentConnection->CloseAsync();
    m_closingConnections.push_back(std::exchange(m_currentConnection, std::move(connection)));

    const std::string name(m_currentConnection->GetClassName());
    // Connections of one class share this context for the whole life cycle, so a reconnect
    // continues with the same one. The configuration is looked up only when it is created.
    auto& connectionContext = m_connectionContexts[name];
    if (!connectionContext)
        connectionContext = std::make_shared<ConnectionContext>(
            [this] { return m_averageLatency; }, Find(m_configuration.connections, name),
            m_currentConnection->GetDefaultConnectionConfiguration());
    m_currentConnection->SetConnectionContext(connectionContext);
    m_messageHandler = std::make_shared<SynchronizedMessageHandler>(*this);
    m_currentConnection->SetMessageHandler(m_messageHandler);
}

void StateContext::ReceivedMessage(Message message)
{
    if (message.type == MessageType::GeneralErrorTerminate) return SetCurrentState<SxErrorState>(message);
    const auto state = m_currentState; // keeps the state alive if it enters the next one
    // The state may have set another one before it threw. The check in the handler therefore asks
    // the state that is current by then, not the one that got the message.
    try {
        state->OnConnectionReceivedMessage(*this, message);
    } catch (const std::exception& error) {
        Debug::LogException(error);
        // A match can go on without a damaged message. Before the match, every message is needed, and none is sent
        // again.
        if (GetProcessState() != ProcessState::ConnectedToRoom) SetCurrentState<SxErrorState>(message);
    }
}

void StateContext::OnStateChange(ConnectionState connectionState)
{
    std::string text = "connection state changed to: " + EnumeratorName(connectionState);
    if (connectionState == ConnectionState::Failed) text += " failMessage: " + m_currentConnection->GetFailMessage();
    Debug::Log(text);
    const auto state = m_currentState; // keeps the state alive if it enters the next one
    state->OnConnectionStateChange(*this, connectionState);
}

std::string StateContext::GetLanguage() const
{
    const auto found = matchingParameters.find("language");
    return found == matchingParameters.end() ? std::string() : found->second;
}

// The entry belongs to the class name and outlasts the state objects, which is how tries add up.
// The reference stays valid while other classes are added, since a std::map doesn't move its
// entries.
TimeoutContext& StateContext::GetTimeoutContext(std::string_view stateClass, TimeoutConfiguration builtIn)
{
    auto found = m_timeoutContexts.find(stateClass);
    if (found == m_timeoutContexts.end()) {
        TimeoutContext made([this] { return m_averageLatency; }, Find(m_configuration.stateTimeouts, stateClass),
                            std::move(builtIn));
        found = m_timeoutContexts.emplace(stateClass, std::move(made)).first;
    }
    return found->second;
}

} // namespace OstrelRTP
