#pragma once

#include "platform/objects/Ref.h"
#include "services/tournaments/TournamentConfig.h"

#include <vector>

class Sprite;

// Replaces each sprite by its variant in a tournament's colour. The names of such sprites end with the colour, as in
// "prize_band_blue".
void SetTournamentColor(const std::vector<Ref<Sprite>>& sprites, BackgroundColor color);
