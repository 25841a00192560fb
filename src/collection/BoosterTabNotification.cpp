/*
 * Counts the newly unlocked cards and shows the number on a badge, once at the start and again
 * whenever the player's state changes.
 */
#include "collection/BoosterTabNotification.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterTabNotification)

void BoosterTabNotification::OnStart()
{
    UserMethods::OnPlayerStateChanged().Add(this, &BoosterTabNotification::UpdateBadge);
    UpdateBadge(UserMethods::PlayerState());
}

void BoosterTabNotification::UpdateBadge(const TWUserState& state)
{
    const auto boosters = BoosterLoader::Instance()->GetBoostersWithNames(state.NewlyUnlockedBoosters);
    // A name that this version of the game doesn't know gives null.
    const auto count = std::ranges::count_if(boosters, [](const auto& booster) { return booster != nullptr; });
    // At 0 the old text stays, because the badge is then hidden.
    if (count > 0) m_label->SetText(std::to_string(count));
    // Acts only if the badge must change, so repeated updates with new cards don't activate a
    // visible badge again.
    if (SceneObjectExtensions::IsActivated(*m_badge) != (count > 0))
        SceneObjectExtensions::CustomActivate(*m_badge, count > 0);
}
