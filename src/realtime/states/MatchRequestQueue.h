#pragma once

#include "connector/QueueExecutor.h"

#include <deque>
#include <functional>
#include <utility>

namespace OstrelRTP {

// Sends requests about matches to the backend in the order in which the player caused them. Otherwise the withdrawal of
// a challenge could cancel the next challenge. Each request waits until the previous one has been answered or refused.
// If it is still wanted then, it goes to the front of the connector's queue.
class MatchRequestQueue {
public:
    static MatchRequestQueue& Current();

    template <class Request>
    void Send(OstrelConnector::QueueExecutor& queue, Request request,
              OstrelConnector::RequestReceiver<typename Request::ResponseType> receiver,
              std::function<bool()> isWanted = nullptr)
    {
        const auto send = [this, &queue, request = std::move(request), receiver = std::move(receiver)] {
            queue.QueueRequestFirst(request, [this, receiver](const auto& answer, const auto& error) {
                SendNext();
                if (receiver) receiver(answer, error);
            });
        };
        AddRequest({send, std::move(isWanted)});
    }

private:
    struct QueuedRequest {
        std::function<void()> send;
        std::function<bool()> isWanted; // null: always
    };

    void AddRequest(QueuedRequest request);
    void SendNext();

    std::deque<QueuedRequest> m_requests; // the first has been sent
};

} // namespace OstrelRTP
