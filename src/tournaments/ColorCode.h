#pragma once

#include "platform/objects/Ref.h"
#include "services/tournaments/TournamentConfig.h"

#include <vector>

class Sprite;

// Sprites that each cup has in its own colour, which ends their names: "prize_band_blue".
void SetCupColor(const std::vector<Ref<Sprite>>& sprites, BackgroundColor color);
