#pragma once

#include "peers/realtime/Room.h"

#include <cstdint>
#include <string>

class Backend;

// What the game's configuration gives for a match: experience, which goes into the player's public document, and coins,
// up to a limit a day.
RewardFunction MakeRewardFunction(Backend& backend);

// The introduction matches run on the player's device alone, which counts them in the player's own document. Each is
// worth a win, once.
void RewardIntroMatches(Backend& backend, int64_t userId, const std::string& privateDocument);
