/*
 * Leads a challenge between friends from the request to the backend up to the match or the
 * refusal. An S1 state asks the backend, whose answer names a match server; this is kept in
 * `context.matchServer`, and the S2 state connects to it. After sending or accepting, S3 waits
 * there for the other party, and goes on to the opponent's data or to the declined state. After
 * declining, the connection itself is the message, and the declined state follows at once. A state
 * that times out is replaced by a new one of its class, which tries again.
 */
#include "realtime/states/ChallengeStates.h"

#include "connector/Utils.h"
#include "realtime/states/BackendQuestion.h"
#include "realtime/states/MatchMakingStates.h"
#include "realtime/states/RtpRequests.h"

namespace OstrelRTP {

// The returned handler may use `this`, since `AskForMatchServer` keeps the state alive until the answer.
template <class Next>
auto ChallengeRequestState::ThenEnter() const
{
    return [this](StateContext& context, const ResponseIssuedChallenge& response) {
        // Must be stored before the change of state, because the next state reads it when it
        // connects.
        context.matchServer = response.connectionParameters;
        // The request has succeeded, so its failed tries shouldn't count against the next step.
        ResetTimeout(context);
        context.SetCurrentState<Next>();
    };
}

void ChallengeRequestState::OnMaxTriesReached(StateContext& context)
{
    // Ends the life cycle with the same error type that `AskForMatchServer` uses when the backend
    // can't be reached.
    context.SetCurrentState<SxErrorState>(StateErrorType::StateTimeout,
                                          "could not get match server info from ostrel -> state timeout");
}

// The "3 tries" in the texts of this and the next states are only words: `maxTries` decides.
void S1SendChallengeState::EnterStateWithTimeout(StateContext& context)
{
    RequestChallengeFriend request;
    request.gameType = context.gameType;
    request.deploymentTag = context.tag;
    request.language = context.GetLanguage();
    // Here the friend is the one who is challenged. In the accept and decline requests, the same
    // field holds the challenger.
    request.friendUserId = m_friendUserId;
    request.matchingParameters = OstrelConnector::Utils::ToKeyValueArray(context.matchingParameters);
    AskForMatchServer(context, std::move(request),
                      "could not connect to ostrel server with challenge request (3 tries) -> ",
                      ThenEnter<S2ConnectToMatchServerForChallengeState>());
}

void S1SendChallengeState::OnTimeout(StateContext& context)
{
    // A new state of this class sends the request again. A late answer to the first request is
    // still accepted, since the class is the same, but a late error is ignored. Once S2 is
    // current, a second answer has no effect.
    context.SetCurrentState<S1SendChallengeState>(m_friendUserId);
}

void S1AcceptChallengeState::EnterStateWithTimeout(StateContext& context)
{
    RequestAcceptChallenge request;
    request.gameType = context.gameType;
    request.language = context.GetLanguage();
    request.challengerUserId = m_friendUserId;
    // This player's own parameters for the match. The decline request has none, since no match
    // will follow from it.
    request.matchingParameters = OstrelConnector::Utils::ToKeyValueArray(context.matchingParameters);
    AskForMatchServer(context, std::move(request),
                      "could not connect to ostrel server with accept challenge (3 tries) -> ",
                      ThenEnter<S2ConnectToMatchServerForChallengeState>());
}

void S1AcceptChallengeState::OnTimeout(StateContext& context)
{
    // The id has to be handed on, since the new state starts without any data of this one.
    context.SetCurrentState<S1AcceptChallengeState>(m_friendUserId);
}

void S1DeclineChallengeState::EnterStateWithTimeout(StateContext& context)
{
    RequestDeclineChallenge request;
    request.gameType = context.gameType;
    request.language = context.GetLanguage();
    request.challengerUserId = m_friendUserId;
    // Declining also needs a match server: the challenger may be waiting there, and learns of the
    // refusal through it.
    AskForMatchServer(context, std::move(request),
                      "could not connect to ostrel server with decline challenge (3 tries) -> ",
                      ThenEnter<S2ConnectToMatchServerToDeclineChallengeState>());
}

void S1DeclineChallengeState::OnTimeout(StateContext& context)
{
    context.SetCurrentState<S1DeclineChallengeState>(m_friendUserId);
}

void S2ConnectToMatchServerForChallengeState::EnterStateWithTimeout(StateContext& context)
{
    // Uses the stored address, so this state can be entered again and again without another
    // request to the backend.
    context.ConnectTo(context.matchServer);
}

void S2ConnectToMatchServerForChallengeState::OnConnectionStateChange(StateContext& context,
                                                                      ConnectionState connectionState)
{
    if (connectionState != ConnectionState::Connected) return; // the time-out decides when to try again
    ResetTimeout(context);
    context.SetCurrentState<S3WaitingForOtherPartyInChallenge>();
}

void S2ConnectToMatchServerForChallengeState::OnTimeout(StateContext& context)
{
    // Drops the attempt that hasn't succeeded, so that the new state starts with a fresh
    // connection to the same server.
    context.CloseCurrentConnection();
    context.SetCurrentState<S2ConnectToMatchServerForChallengeState>();
}

void S3WaitingForOtherPartyInChallenge::OnConnectionReceivedMessage(StateContext& context, const Message& message)
{
    // Only these two messages are expected while waiting. A message of another type ends the wait
    // in the error state, which receives it.
    if (message.type == MessageType::MatchFound)
        S4GetOpponentDataState::EnterWith(context, message);
    else if (message.type == MessageType::ChallengeDeclined)
        context.SetCurrentState<S4ChallengeDeclinedState>();
    else
        context.SetCurrentState<SxErrorState>(message);
}

// Called when the connection is lost.
void S3WaitingForOtherPartyInChallenge::OnConnectionStateChange(StateContext& context, ConnectionState connectionState)
{
    // The challenge goes on: the old connection is given up, and S2 connects to the same match
    // server again.
    context.CloseCurrentConnection();
    context.SetCurrentState<S2ConnectToMatchServerForChallengeState>();
}

void S3WaitingForOtherPartyInChallenge::OnPauseChanged(StateContext& context, bool paused)
{
    // Nothing happens when the pause begins. After it, the connection is set up anew through S2,
    // whatever became of the old one.
    if (!paused) context.SetCurrentState<S2ConnectToMatchServerForChallengeState>();
}

void S2ConnectToMatchServerToDeclineChallengeState::EnterStateWithTimeout(StateContext& context)
{
    context.ConnectTo(context.matchServer);
}

void S2ConnectToMatchServerToDeclineChallengeState::OnConnectionStateChange(StateContext& context,
                                                                            ConnectionState connectionState)
{
    // By this connection alone, the match server knows that the challenge is declined.
    if (connectionState == ConnectionState::Connected) context.SetCurrentState<S4ChallengeDeclinedState>();
}

void S2ConnectToMatchServerToDeclineChallengeState::OnTimeout(StateContext& context)
{
    // Without a connection the match server wouldn't learn of the refusal, so the attempt is
    // repeated with a new one.
    context.CloseCurrentConnection();
    context.SetCurrentState<S2ConnectToMatchServerToDeclineChallengeState>();
}

// Reached by both sides, from S2 by the player who declines and from S3 by the challenger. Neither
// needs the match server any longer.
void S4ChallengeDeclinedState::EnterState(StateContext& context) { context.CloseCurrentConnection(); }

} // namespace OstrelRTP
