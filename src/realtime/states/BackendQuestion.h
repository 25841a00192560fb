#pragma once

#include "connector/Users.h"
#include "realtime/states/MatchRequestQueue.h"
#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"

#include <memory>
#include <string>
#include <utility>

namespace OstrelRTP {

// Sends a request to the backend for the current state, which is kept alive until the answer. The answer is ignored if
// a state of another class is current by then. An error is also ignored if a new state of the same class is current:
// the new state has sent the request again.
template <class Request, class OnAnswer, class OnError>
void AskBackend(StateContext& context, Request request, OnAnswer onAnswer, OnError onError)
{
    using Answer = typename Request::ResponseType;
    const auto receive = [weakContext = context.weak_from_this(), askingState = context.GetCurrentState(),
                          onAnswer = std::move(onAnswer),
                          onError = std::move(onError)](const std::shared_ptr<Answer>& answer,
                                                        const std::shared_ptr<OstrelConnector::Error>& error) {
        const auto current = weakContext.lock();
        if (!current || current->GetCurrentState()->GetClassName() != askingState->GetClassName()) return;
        if (answer)
            onAnswer(*current, answer);
        else if (error && current->GetCurrentState() == askingState)
            onError(*current, *error);
    };
    // A search for an opponent needn't be sent once it was cancelled. A request about a challenge must be sent,
    // since the friend waits for the answer.
    const auto isWanted = [weakContext = context.weak_from_this(), askingState = context.GetCurrentState()] {
        const auto current = weakContext.lock();
        return askingState->GetProcessState() == ProcessState::Challenging ||
               (current && current->GetCurrentState() == askingState);
    };
    MatchRequestQueue::Current().Send(context.queueExecutor, std::move(request), receive, isWanted);
}

// Sends a request whose answer names a match server. If the backend refuses, or can't be reached, the life cycle fails.
template <class Request, class OnAnswer>
void AskForMatchServer(StateContext& context, Request request, std::string connectorErrorText, OnAnswer onAnswer)
{
    AskBackend(
        context, std::move(request),
        [onAnswer = std::move(onAnswer)](StateContext& current, const auto& answer) { onAnswer(current, *answer); },
        [connectorErrorText](StateContext& current, const OstrelConnector::Error& error) {
            if (dynamic_cast<const OstrelConnector::ConnectorError*>(&error))
                current.SetCurrentState<SxErrorState>(StateErrorType::StateTimeout, connectorErrorText + error.Message);
            else if (dynamic_cast<const OstrelConnector::ServerError*>(&error))
                current.SetCurrentState<SxErrorState>(
                    StateErrorType::ServiceDown,
                    "ostrel returned server error when fetching match server address -> " + error.Message);
        });
}

} // namespace OstrelRTP
