/*
 * Takes a player from the request for a match server to the room of a found match. Each state does
 * its work on entry and leaves by setting the next one on the shared context, which also carries
 * the results onward: `matchServer` to the connecting state, `roomServerInfo` and `opponent` to
 * what follows. A time-out enters the same state again as a new object, and success resets the
 * tries before the next state is set.
 */
#include "realtime/states/MatchMakingStates.h"

#include "connector/UserRequests.h"
#include "connector/Utils.h"
#include "realtime/states/BackendQuestion.h"
#include "realtime/states/RoomStates.h"
#include "realtime/states/RtpRequests.h"
#include "realtime/states/TimeoutContext.h"

namespace OstrelRTP {

void S1GetMatchServerState::EnterStateWithTimeout(StateContext& context)
{
    RequestMatchServer request;
    request.gameType = context.gameType;
    request.tag = context.tag;
    request.matchingParameters = OstrelConnector::Utils::ToKeyValueArray(context.matchingParameters);
    AskForMatchServer(context, std::move(request), "could not get match server info from ostrel -> ",
                      [this](StateContext& current, const ResponseMatchServer& response) {
                          if (current.GetCurrentState().get() != this) return; // a new state has sent the request again
                          current.matchServer = response.connectionParameters;
                          // The tries are counted in the context under the class name, not in this
                          // object, so without the reset a later visit to this state would start
                          // with those already used.
                          ResetTimeout(current);
                          current.SetCurrentState<S2ConnectToMatchServerState>();
                      });
}

void S1GetMatchServerState::OnTimeout(StateContext& context) { context.SetCurrentState<S1GetMatchServerState>(); }

void S1GetMatchServerState::OnMaxTriesReached(StateContext& context)
{
    context.SetCurrentState<SxErrorState>(StateErrorType::StateTimeout,
                                          "could not get match server info from ostrel -> state timeout");
}

void S2ConnectToMatchServerState::EnterStateWithTimeout(StateContext& context)
{
    context.ConnectTo(context.matchServer);
}

void S2ConnectToMatchServerState::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    if (connectionState != ConnectionState::Connected) return; // the time-out decides when to try again
    ResetTimeout(context);
    context.SetCurrentState<S3MatchRequestState>();
}

void S2ConnectToMatchServerState::OnTimeout(StateContext& context)
{
    // Drops the attempt that ran out of time before the new state object calls `ConnectTo` again.
    context.CloseCurrentConnection();
    context.SetCurrentState<S2ConnectToMatchServerState>();
}

void S3MatchRequestState::OnConnectionReceivedMessage(StateContext& context, const Message& message)
{
    if (message.type == MessageType::MatchFound)
        S4GetOpponentDataState::EnterWith(context, message);
    else
        context.SetCurrentState<SxErrorState>(message);
}

// Called when the connection is lost.
void S3MatchRequestState::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    context.CloseCurrentConnection();
    context.SetCurrentState<S2ConnectToMatchServerState>();
}

// Fills `roomServerInfo` before the state is entered, because `EnterStateWithTimeout` dereferences
// it. `OnTimeout` can set the state directly, as the info is there by then.
void S4GetOpponentDataState::EnterWith(StateContext& context, const Message& matchFound)
{
    context.roomServerInfo = matchFound.ParseJsonContent<RoomServerInfoModel>();
    context.CloseCurrentConnection();
    // The connection to the new room gets the full number of tries.
    const S4FirstConnectToRoomServerState next;
    // A return from `S5WaitingForRoomInit` to match making leaves the old count in place, so tries
    // spent on one room would otherwise be missing for the next. The local object only supplies
    // the name and the limits.
    context.GetTimeoutContext(next.GetClassName(), next.GetDefaultTimeoutConfiguration()).Reset();
    context.SetCurrentState<S4GetOpponentDataState>();
}

void S4GetOpponentDataState::EnterStateWithTimeout(StateContext& context)
{
    // For a bot, no request is sent and `opponent` is left as it is.
    if (context.roomServerInfo->opponentId == RoomServerInfoModel::BotOpponentId) { // the backend knows no bots
        ResetTimeout(context);
        return context.SetCurrentState<S4FirstConnectToRoomServerState>();
    }
    OstrelConnector::RequestReadUser request;
    request.userIds = {context.roomServerInfo->opponentId};
    AskBackend(
        context, std::move(request),
        [this](StateContext& current, const std::shared_ptr<OstrelConnector::User>& user) {
            current.opponent = user;
            ResetTimeout(current);
            current.SetCurrentState<S4FirstConnectToRoomServerState>();
        },
        [](StateContext& current, const OstrelConnector::Error& error) {
            current.SetCurrentState<SxErrorState>(StateErrorType::ServerError,
                                                  "ostrel returned error: " + error.Message);
        });
}

void S4GetOpponentDataState::OnTimeout(StateContext& context) { context.SetCurrentState<S4GetOpponentDataState>(); }

} // namespace OstrelRTP
