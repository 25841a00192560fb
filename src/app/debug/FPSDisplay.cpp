/*
 * Adds up frames and their time until the interval is full, then writes their quotient and starts
 * again from zero: 30 frames in 0.5 seconds give "60.00 FPS".
 */
#include "app/debug/FPSDisplay.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <cstdio>

REGISTER_COMPONENT(FPSDisplay)

void FPSDisplay::OnUpdate()
{
    m_time += Time::Delta();
    ++m_frames;
    if (m_time < m_updateInterval) return;
    char text[32];
    std::snprintf(text, sizeof text, "%.2f FPS", static_cast<double>(m_frames) / m_time);
    GetComponent<TextMesh>()->SetText(text);
    m_time = 0;
    m_frames = 0;
}
