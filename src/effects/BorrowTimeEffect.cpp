/*
 * Sends a row of time trails from the lender's time icon to the turn timer, then schedules its own
 * destruction.
 */
#include "effects/BorrowTimeEffect.h"

#include "match/TurnTimer.h"
#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"
#include "matchscreen/widgets/PlayerInfoDisplay.h"
#include "matchscreen/widgets/TimeModifierDisplay.h"
#include "matchscreen/widgets/TimeTrail.h"
#include "matchscreen/widgets/TimerMesh.h"
#include "platform/objects/SceneObject.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(BorrowTimeEffect)

namespace {

// Keeps the speed constant: 800 units take 0.4 seconds, 400 units 0.2.
constexpr float SecondsPerUnit = 0.4f / 800;
constexpr float Pause = 0.2f;
// Covers the flight of the last trail for distances up to 4000 units.
constexpr float TimeToArrive = 2;

} // namespace

void BorrowTimeEffect::OnStart() { StartSequence(Borrow()); }

Sequence BorrowTimeEffect::Borrow()
{
    const GameFlow& match = *GameFlow::Instance();
    // The lender is the opposite side: if the effect belongs to the local player, the opponent
    // lends.
    const GamePlayer& lender = IsLocalPlayer() ? match.GetOpponentPlayer() : match.GetLocalPlayer();
    for (int32_t i = 0; i < m_iterations; ++i) {
        // Both may have moved since the last one.
        const Vector3 from = lender.GetPlayerInfoDisplay()->GetTimeModifierDisplay()->GetIconTransform().GetPosition();
        const Vector3 to = match.GetTurnTimer().GetTimerMesh().GetTimerPosition();
        auto& trail = *SceneObject::Instantiate(m_trailTemplate->GetObject(), from).GetComponent<TimeTrail>();
        trail.SetupTrail(to, glm::distance(from, to) * SecondsPerUnit);
        trail.StartTrail();
        // Doesn't wait for the trail to arrive, so trails can overlap; five of them take one
        // second to send.
        co_await Seconds(Pause);
    }
    DestroyWithDelay(TimeToArrive);
}
