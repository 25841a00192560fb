#include "boosters/effects/BoardImpactEffects.h"

#include "match/board/ActiveBoardBlocker.h"
#include "match/board/BoardSquare.h"
#include "platform/drawing/Trail.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>

REGISTER_COMPONENT(RockDropEffect)
REGISTER_COMPONENT(TargetDropEffect)

namespace {

constexpr Vector3 Above{0, 900, 0};
constexpr float TrailTime = 1; // after the fall

} // namespace

void RockDropEffect::OnStart()
{
    const auto* square = targets.empty() || !targets[0] ? nullptr : targets[0]->GetComponent<BoardSquare>();
    if (ActiveBoardBlocker* blocker = square ? square->GetCurrentBlocker() : nullptr) {
        Debug::Log("START STONE EFFECT");
        SceneObjectExtensions::CustomActivate(blocker->GetObject(), true);
    }
    DestroyWithDelay(0);
}

void TargetDropEffect::OnStart()
{
    if (targets.empty() || !targets[0])
        DestroyWithDelay(0);
    else
        StartSequence(Fall(targets[0]->GetTransform().GetPosition()));
}

Sequence TargetDropEffect::Fall(Vector3 endPosition)
{
    const Vector3 startPosition = endPosition + Above;
    GetTransform().SetPosition(startPosition);
    m_trail->Clear();
    for (float time = 0; time < m_duration;) {
        time += Time::Delta();
        GetTransform().SetPosition(Lerp(startPosition, endPosition, std::min(time / m_duration, 1.0f)));
        co_await NextFrame();
    }
    m_spriteRenderer->SetEnabled(false);
    DestroyWithDelay(TrailTime);
}
