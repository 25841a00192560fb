#pragma once

#include "peers/realtime/Room.h"

#include <cstdint>
#include <string>

class Backend;

// Returns the function that rewards players at the end of a match, as the game's configuration says: with experience,
// which is stored in the player's public document, and with coins, up to a daily limit.
RewardFunction MakeRewardFunction(Backend& backend);

// Gives the experience for introduction matches that haven't been rewarded yet; each counts as a win. These matches run
// on the player's device alone, which counts them in `privateDocument`.
void RewardIntroMatches(Backend& backend, int64_t userId, const std::string& privateDocument);
