#include "services/boosters/BoosterRandomizer.h"

#include "platform/log/Debug.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(BoosterRandomizer)

void BoosterRandomizer::RandomizeBoosters()
{
    std::vector<std::string> hand;
    for (const auto& booster : BoosterLoader::Instance()->GetRandomBoosterHand())
        hand.push_back(booster->boosterInternalName);
    // Otherwise, the hand that the player was choosing would replace the new one.
    UserMethods::PlayerState().SelectedBoostersLocal.reset();
    UserMethods::SetBoosters(hand, [](const auto&, const auto& error) {
        if (error) Debug::LogError("ERROR could not change boosters");
    });
}
