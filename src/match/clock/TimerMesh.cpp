/*
 * Draws a bar whose length follows a target value. `SetValue` only stores the target; `OnUpdate`
 * moves the current value towards it, at once or at a limited speed, and has the mesh rebuilt.
 * `GetTimerPosition` uses the current value, so it gives the end of the bar as drawn, not where it
 * is heading.
 */
#include "match/clock/TimerMesh.h"

#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(TimerMesh)

void TimerMesh::SetValue(float value, bool animate)
{
    m_targetValue = value;
    m_animate = animate;
}

Vector3 TimerMesh::GetTimerPosition() const { return GetTransform().GetPosition() + Vector3(Length(), 0, 0); }

// With the default sizes, 0.01 would give 6.9, so the bar stays 16 long: just room for two ends of
// 8.
float TimerMesh::Length() const { return std::max(m_currentValue * m_width, m_minWidth); }

void TimerMesh::OnUpdate()
{
    const float missing = m_targetValue - m_currentValue;
    constexpr float RoundingError = 1e-6f; // relative to the values
    if (std::abs(missing) <= RoundingError * std::max(std::abs(m_targetValue), std::abs(m_currentValue))) return;
    const float step = m_animationSpeed * Time::Delta();
    // A step that would reach or pass the target lands on it instead, so the bar can't swing
    // around it.
    m_currentValue =
        m_animate && step < std::abs(missing) ? m_currentValue + std::copysign(step, missing) : m_targetValue;
    Rebuild();
}

// The mesh has three parts: a left end, a middle that stretches, and a right end.
void TimerMesh::Rebuild()
{
    const float length = Length(), half = m_height / 2;
    Mesh& mesh = m_meshRenderer->GetMesh();
    mesh.positions = {{0, half, 0},       {half, half, 0},           {length - half, half, 0}, {length, half, 0},
                      {length, -half, 0}, {length - half, -half, 0}, {half, -half, 0},         {0, -half, 0}};
    if (mesh.triangles.empty()) {
        // These don't depend on the length, so they are written once.
        mesh.uvs = {{0, 1}, {0.5f, 1}, {0.5f, 1}, {1, 1}, {1, 0}, {0.5f, 0}, {0.5f, 0}, {0, 0}};
        mesh.triangles = {0, 1, 6, 0, 6, 7, 1, 2, 5, 1, 5, 6, 2, 3, 4, 2, 4, 5};
    }
    for (const Ref<Transform>& attached : m_attachedTransforms) {
        const Vector3 position = attached->GetLocalPosition();
        attached->SetLocalPosition({length, position.y, position.z});
    }
}
