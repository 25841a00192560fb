#pragma once

#include "peers/realtime/Room.h"

class Players;

// What the game's configuration gives for a match: experience, which goes into the player's public document, and coins.
MatchReward GiveMatchRewards(Players& players);
