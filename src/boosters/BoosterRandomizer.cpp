/*
 * Draws a random hand from the loader and passes only the boosters' internal names, in the same
 * order, to `UserMethods`.
 */
#include "boosters/BoosterRandomizer.h"

#include "boosters/BoosterLoader.h"
#include "services/UserMethods.h"

REGISTER_COMPONENT(BoosterRandomizer)

void BoosterRandomizer::RandomizeBoosters()
{
    std::vector<std::string> names;
    for (const auto& booster : BoosterLoader::Instance()->GetRandomBoosterHand())
        names.push_back(booster->boosterInternalName);
    UserMethods::SetBoosters(names);
}
