#pragma once

#include "platform/objects/Ref.h"
#include "services/tournaments/TournamentConfig.h"

#include <vector>

class Sprite;

// Gives the sprites the colour of a cup, with which their names end: "prize_band_blue".
void SetCupColor(const std::vector<Ref<Sprite>>& sprites, BackgroundColor color);
