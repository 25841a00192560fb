#pragma once

#include "connector/QueueExecutor.h"

#include <deque>
#include <functional>
#include <utility>

namespace OstrelRTP {

// Sends requests about matches to the backend in the order in which the player caused them: otherwise a withdrawal
// could cancel the challenge that followed it. Each goes before all other requests, once the previous one has been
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
