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
    UserMethods::PlayerState()
        .SelectedBoostersLocal.reset(); // else the hand that was being chosen would replace the new one
    UserMethods::SetBoosters(hand, [](const auto&, const auto& error) {
        if (error) Debug::LogError("ERROR could not change boosters");
    });
}
