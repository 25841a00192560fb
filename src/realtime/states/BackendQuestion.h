#pragma once

#include "connector/Users.h"
#include "realtime/states/QuestionsInTurn.h"
#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"

#include <memory>
#include <string>
#include <utility>

namespace OstrelRTP {

// Asks the backend something for the current state. An answer is ignored if a state of another class is current by
// then, and so is an error if the state has asked again. The state that asks lives until the answer.
template <class Request, class OnAnswer, class OnError>
void AskBackend(StateContext& context, Request request, OnAnswer onAnswer, OnError onError)
{
    using Answer = typename Request::ResponseType;
    const auto hear = [weakContext = context.weak_from_this(), asking = context.GetCurrentState(),
                       onAnswer = std::move(onAnswer), onError = std::move(onError)](
                          const std::shared_ptr<Answer>& answer, const std::shared_ptr<OstrelConnector::Error>& error) {
        const auto current = weakContext.lock();
        if (!current || current->GetCurrentState()->GetClassName() != asking->GetClassName()) return;
        if (answer)
            onAnswer(*current, answer);
        else if (error && current->GetCurrentState() == asking)
            onError(*current, *error);
    };
    // A search that was given up needn't be sent. A challenge must: the friend waits for the answer.
    const auto isWanted = [weakContext = context.weak_from_this(), asking = context.GetCurrentState()] {
        const auto current = weakContext.lock();
        return asking->GetProcessState() == ProcessState::Challenging ||
               (current && current->GetCurrentState() == asking);
    };
    QuestionsInTurn::Current().Ask(context.queueExecutor, std::move(request), hear, isWanted);
}

// For the requests that lead to a match server. An error of the backend's own ends the life cycle with its text; one of
// another kind leaves the state waiting for its time-out.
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
