/*
 * Runs a match in its room, from the first connection until the room closes. The first connection
 * leads through the wait for `RoomInitialize` to the connected state; a lost connection, a request
 * to retry or the end of a pause then leads to the reconnecting state, which returns when
 * `RoomInitialize` arrives again. Before the first `RoomInitialize`, a failure can lead back to
 * match making; afterwards no state here goes back there. `roomServerInfo` must be set before
 * either connecting state is entered, since both dereference it.
 */
#include "realtime/states/RoomStates.h"

#include "realtime/states/MatchMakingStates.h"
#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"

namespace OstrelRTP {
namespace {

// For `S4FirstConnectToRoomServerState`: the room was reached, but has not sent its first states.
constexpr bool AfterConnecting = true;

} // namespace

void S4FirstConnectToRoomServerState::EnterStateWithTimeout(StateContext& context)
{
    context.ConnectTo(context.roomServerInfo->connectionParameters);
}

void S4FirstConnectToRoomServerState::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    // The tries are not reset on success, so if the connection is lost again before
    // `RoomInitialize`, the count goes on from where it was.
    if (connectionState == ConnectionState::Connected)
        context.SetCurrentState<S5WaitingForRoomInit>();
    else
        context.SetCurrentState<S4FirstConnectToRoomServerState>(m_hasSucessfullyConnected);
}

void S4FirstConnectToRoomServerState::OnPauseChanged(StateContext& context, bool paused)
{
    // The flag is a member of the state object, so each new object must be given it. Otherwise it
    // would fall back to false, and `OnMaxTriesReached` would fail the life cycle instead of
    // looking for another match.
    if (!paused) context.SetCurrentState<S4FirstConnectToRoomServerState>(m_hasSucessfullyConnected);
}

void S4FirstConnectToRoomServerState::OnTimeout(StateContext& context)
{
    context.CloseCurrentConnection();
    context.SetCurrentState<S4FirstConnectToRoomServerState>(m_hasSucessfullyConnected);
}

void S4FirstConnectToRoomServerState::OnMaxTriesReached(StateContext& context)
{
    if (m_hasSucessfullyConnected)
        context.SetCurrentState<S2ConnectToMatchServerState>(); // finds another match
    else
        TimeoutState::OnMaxTriesReached(context); // the life cycle fails
}

void S5WaitingForRoomInit::OnConnectionReceivedMessage(StateContext& context, const Message& message)
{
    if (message.type == MessageType::RoomInitialize) {
        // The room handler takes in the first states before the next state's `EnterState` gives it
        // the tick offset.
        context.GetRoomHandler().OnConnectionReceivedMessage(message);
        context.SetCurrentState<S6RoomServerConnectedState>();
    } else if (message.type != MessageType::RoomClosed) {
        context.SetCurrentState<SxErrorState>(message);
    } else if (!context.ErrorStrike()) { // counts this error, and returns whether there were too many
        // The state entered here connects to the address kept in `matchServer`, so the backend is
        // not asked for a server again.
        context.SetCurrentState<S2ConnectToMatchServerState>(); // the match has ended before it began: find another
    } else {
        context.CloseCurrentConnection();
        context.SetCurrentState<SxErrorState>(
            StateErrorType::StateTimeout, std::string(GetClassName()) + " got timeout error after max error strikes");
    }
}

void S5WaitingForRoomInit::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    if (connectionState != ConnectionState::Connected)
        context.SetCurrentState<S4FirstConnectToRoomServerState>(AfterConnecting);
}

void S5WaitingForRoomInit::OnPauseChanged(StateContext& context, bool paused)
{
    // After a pause the room is connected to anew, whatever the old connection looks like.
    if (!paused) context.SetCurrentState<S4FirstConnectToRoomServerState>(AfterConnecting);
}

void S6RoomServerConnectedState::EnterState(StateContext& context)
{
    // Runs after each reconnection too, because the offset is read from the connection that is
    // current at that moment.
    context.GetRoomHandler().UpdateServerTickOffsetToLocalGlobalTick(
        context.GetCurrentConnection().GetServerTickOffsetToLocalGlobalTick());
}

void S6RoomServerConnectedState::OnConnectionReceivedMessage(StateContext& context, const Message& message)
{
    // Checked before the message is passed on, so the room handler does not get to see this error.
    if (message.type == MessageType::GeneralErrorPleaseRetry) {
        LogWarning("server sent an error but want us to retry connecting again");
        context.SetCurrentState<S4ReconnectToRoomServerState>();
        return;
    }
    context.GetRoomHandler().OnConnectionReceivedMessage(message);
    // The handler gets `RoomClosed` first, and only then does the ended state close the
    // connection.
    if (message.type == MessageType::RoomClosed) context.SetCurrentState<S7EndedState>();
}

// Called when the connection is lost.
void S6RoomServerConnectedState::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    context.CloseCurrentConnection();
    context.SetCurrentState<S4ReconnectToRoomServerState>();
}

void S6RoomServerConnectedState::OnPauseChanged(StateContext& context, bool paused)
{
    if (!paused) context.SetCurrentState<S4ReconnectToRoomServerState>();
}

void S4ReconnectToRoomServerState::EnterStateWithTimeout(StateContext& context)
{
    context.ConnectTo(context.roomServerInfo->connectionParameters);
}

void S4ReconnectToRoomServerState::OnConnectionReceivedMessage(StateContext& context, const Message& message)
{
    if (message.type != MessageType::RoomInitialize) return context.SetCurrentState<SxErrorState>(message);
    context.GetRoomHandler().OnConnectionReceivedMessage(message);
    // Reset only now, not on connecting: the next interruption then starts with the full number of
    // tries and the shortest wait.
    ResetTimeout(context);
    context.SetCurrentState<S6RoomServerConnectedState>();
}

void S4ReconnectToRoomServerState::OnPauseChanged(StateContext& context, bool paused)
{
    if (!paused) context.SetCurrentState<S4ReconnectToRoomServerState>();
}

void S4ReconnectToRoomServerState::OnTimeout(StateContext& context)
{
    context.SetCurrentState<S4ReconnectToRoomServerState>();
}

void S7EndedState::EnterState(StateContext& context) { context.CloseCurrentConnection(); }

} // namespace OstrelRTP
