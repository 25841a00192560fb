#pragma once

#include <memory>
#include <vector>

struct Booster;

// Returns every card of the game, sorted by name in the player's language.
std::vector<std::shared_ptr<const Booster>> SortedBoosters();
