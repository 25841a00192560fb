#include "boosters/effects/BorrowTimeEffect.h"

#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TimeTrail.h"
#include "match/clock/TimerMesh.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/players/PlayerInfoDisplay.h"
#include "platform/objects/SceneObject.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(BorrowTimeEffect)

namespace {

constexpr float SecondsPerUnit = 0.4f / 800; // of a trail's flight
constexpr float Pause = 0.2f;                // between two trails
constexpr float ArrivalTime = 2;             // until the last trail has arrived and gone

} // namespace

void BorrowTimeEffect::OnStart() { StartSequence(Borrow()); }

Sequence BorrowTimeEffect::Borrow()
{
    const GameFlow& match = *GameFlow::Instance();
    const GamePlayer& lender = IsLocalPlayer() ? match.GetOpponentPlayer() : match.GetLocalPlayer();
    for (int32_t i = 0; i < m_iterations; ++i) {
        // The icon on the lender's panel and the clock may have moved since the last trail.
        const Vector3 from = lender.GetPlayerInfoDisplay()->GetTimeModifierDisplay()->GetIconTransform().GetPosition();
        const Vector3 to = match.GetTurnTimer().GetTimerMesh().GetTimerPosition();
        auto& trail = *SceneObject::Instantiate(m_trailTemplate->GetObject(), from).GetComponent<TimeTrail>();
        trail.SetupTrail(to, glm::distance(from, to) * SecondsPerUnit);
        trail.StartTrail();
        co_await Seconds(Pause);
    }
    DestroyWithDelay(ArrivalTime);
}
