#include "services/boosters/BoosterHelper.h"

#include "services/player/UserMethods.h"

std::vector<std::string>& BoosterHelper::GetSelectedHand(BoosterSelectType selectType)
{
    TWUserState& state = UserMethods::PlayerState();
    return selectType == BoosterSelectType::Tournament ? state.SelectedBoostersTournamentLocal
                                                       : state.GetSelectedBoostersLocal();
}
