#pragma once

#include "connector/QueueExecutor.h"

#include <deque>
#include <functional>
#include <utility>

namespace OstrelRTP {

// What a player does about matches reaches the backend in the order in which they did it: else a withdrawal takes back
// the challenge that has followed it. Each question goes before all other requests, once the one before it has been
// answered or refused, and only if it is still wanted then.
class QuestionsInTurn {
public:
    static QuestionsInTurn& Current();

    template <class Request>
    void Ask(OstrelConnector::QueueExecutor& queue, Request request,
             OstrelConnector::RequestReceiver<typename Request::ResponseType> receiver,
             std::function<bool()> isWanted = nullptr)
    {
        const auto ask = [this, &queue, request = std::move(request), receiver = std::move(receiver)] {
            queue.QueueRequestFirst(request, [this, receiver](const auto& answer, const auto& error) {
                AskNext();
                if (receiver) receiver(answer, error);
            });
        };
        Add({ask, std::move(isWanted)});
    }

private:
    struct Question {
        std::function<void()> ask;
        std::function<bool()> isWanted; // none: always
    };

    void Add(Question question);
    void AskNext();

    std::deque<Question> m_questions; // the first is on its way
};

} // namespace OstrelRTP
