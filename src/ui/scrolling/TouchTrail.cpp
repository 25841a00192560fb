/*
 * Keeps a finger's latest positions in a ring of samples, where a new one replaces the oldest, and
 * derives the speed from the newest and the oldest that is recent enough.
 */
#include "ui/scrolling/TouchTrail.h"

#include "platform/objects/Time.h"

#include <algorithm>

void TouchTrail::Add(float position)
{
    m_newest = (m_newest + 1) % m_samples.size();
    m_samples[m_newest] = {position, Time::Now()};
    m_count = std::min(m_count + 1, m_samples.size());
}

float TouchTrail::GetSpeed() const
{
    constexpr double MaxAge = 0.25; // seconds

    const Sample& newest = m_samples[m_newest];
    Sample oldest = newest;
    // Adding the size keeps the unsigned index from wrapping below zero: newest 1 and `i` 3 give
    // 6.
    for (size_t i = 0; i < m_count; ++i) // from the newest sample backwards
        if (const Sample& sample = m_samples[(m_newest + m_samples.size() - i) % m_samples.size()];
            newest.time - sample.time < MaxAge)
            oldest = sample;
    const double seconds = newest.time - oldest.time;
    return m_count > 0 && seconds > 0 ? (newest.position - oldest.position) / static_cast<float>(seconds) : 0;
}
