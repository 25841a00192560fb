#include "services/commerce/EnergyMethods.h"

#include "services/boosters/BoosterHelper.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"

#include <algorithm>

int32_t EnergyMethods::EnergyDrawnForSelection()
{
    int32_t energy = 0;
    const auto& hand = BoosterHelper::GetSelectedHand(BoosterSelectType::Classic);
    for (const auto& booster : BoosterLoader::Instance()->GetBoostersWithNames(hand))
        if (booster) energy += booster->manaCost;
    return energy;
}

void EnergyMethods::TryConsumeEnergyForSelection()
{
    int32_t& energy = UserMethods::PlayerState().currentEnergy;
    if (energy < 0) return; // not given yet
    energy = std::max(0, energy - EnergyDrawnForSelection());
    UserMethods::UpdatePlayerState();
}
