/*
 * Counts tries against two limits, and computes the time-out from those counts and the latency.
 */
#include "realtime/states/TimeoutContext.h"

#include <limits>

namespace OstrelRTP {

TimeoutContext::TimeoutContext(std::function<int()> averageLatency, std::optional<TimeoutConfiguration> configured,
                               TimeoutConfiguration builtIn)
    : m_averageLatency(std::move(averageLatency)), m_configuration(std::move(configured), std::move(builtIn))
{
}

void TimeoutContext::AddTry()
{
    ++m_currentTries;
    ++m_totalTries;
}

// Both limits must hold. With maxTries 3 and maxTotalTries 5, three tries, a Reset and two more
// tries leave none, although the current count is only 2.
bool TimeoutContext::HasTriesLeft() const
{
    return m_currentTries < GetMaxTries() && m_totalTries < GetMaxTotalTries();
}

int TimeoutContext::GetMaxTotalTries() const
{
    // A configured 0 means no limit, so it becomes the largest int, which the comparison in
    // HasTriesLeft can use unchanged.
    const int limit = m_configuration.Get().maxTotalTries;
    return limit == 0 ? std::numeric_limits<int>::max() : limit;
}

float TimeoutContext::GetCurrentTimeoutTimeInSec()
{
    // T: the earlier tries since the last success; TT: all earlier tries; L: the latency in seconds.
    return m_configuration.Evaluate(
        &TimeoutConfiguration::timeoutExpression,
        {{"T", m_currentTries}, {"TT", m_totalTries}, {"L", Expression::LatencyParameter(m_averageLatency())}});
}

} // namespace OstrelRTP
