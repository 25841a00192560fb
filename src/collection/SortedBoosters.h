#pragma once

#include <memory>
#include <vector>

struct Booster;

// Every card of the game, by its name in the player's language.
std::vector<std::shared_ptr<const Booster>> SortedBoosters();
