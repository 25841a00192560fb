#pragma once

#include "connector/QueueExecutor.h"

#include <deque>
#include <functional>
#include <utility>

namespace OstrelRTP {

// What a player does about matches reaches the backend in the order in which they did it: else a withdrawal takes back
// the challenge that has followed it. Each question goes before all other requests, once the one before it has been
// answered or refused.
class QuestionsInTurn {
public:
    static QuestionsInTurn& Current();

    template <class Request>
    void Ask(OstrelConnector::QueueExecutor& queue, Request request,
             OstrelConnector::RequestReceiver<typename Request::ResponseType> receiver)
    {
        Add([this, &queue, request = std::move(request), receiver = std::move(receiver)] {
            queue.QueueRequestFirst(request, [this, receiver](const auto& answer, const auto& error) {
                AskNext();
                if (receiver) receiver(answer, error);
            });
        });
    }

private:
    void Add(std::function<void()> question);
    void AskNext();

    std::deque<std::function<void()>> m_questions; // the first is on its way
};

} // namespace OstrelRTP
