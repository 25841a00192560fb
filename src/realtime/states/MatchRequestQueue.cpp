/*
 * Sends one request at a time: the first in the deque is on its way, and its answer triggers the
 * next.
 */
#include "realtime/states/MatchRequestQueue.h"

#include "platform/objects/WorldValue.h"

namespace OstrelRTP {
namespace {

const WorldValue<MatchRequestQueue> s_queue;

} // namespace

MatchRequestQueue& MatchRequestQueue::Current() { return *s_queue; }

void MatchRequestQueue::AddRequest(QueuedRequest request)
{
    m_requests.push_back(std::move(request));
    if (m_requests.size() == 1) m_requests.front().send();
}

void MatchRequestQueue::SendNext()
{
    m_requests.pop_front(); // the one that has just been answered
    // If A is answered while B is no longer wanted and C waits, B is dropped and C is sent.
    std::erase_if(m_requests, [](const QueuedRequest& request) { return request.isWanted && !request.isWanted(); });
    if (!m_requests.empty()) m_requests.front().send();
}

} // namespace OstrelRTP
