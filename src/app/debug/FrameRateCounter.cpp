/*
 * Counts frames until more than one interval has passed, then keeps the result in a ring of ten
 * and shows it beside the ring's mean.
 */
#include "app/debug/FrameRateCounter.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/Time.h"

#include <cstdio>
#include <numeric>

REGISTER_COMPONENT(FrameRateCounter)

void FrameRateCounter::OnUpdate()
{
    ++m_frames;
    m_time += Time::Delta();
    if (m_time <= updateInterval) return;
    const float fps = static_cast<float>(m_frames) / m_time;
    m_frames = 0;
    m_time = 0;
    // The index moves before the write, so the first measurement lands in slot 1 and the tenth in
    // slot 0.
    qty = (qty + 1) % m_lastFPS.size(); // an index, despite its name: the oldest measurement is replaced
    m_lastFPS[qty] = fps;
    const float average = std::accumulate(m_lastFPS.begin(), m_lastFPS.end(), 0.0f) / m_lastFPS.size();
    char text[32];
    std::snprintf(text, sizeof text, "FPS: %.2f", fps);
    m_fpsLabel->SetText(text);
    std::snprintf(text, sizeof text, "Avg: %.2f", average);
    m_approx->SetText(text);
}
