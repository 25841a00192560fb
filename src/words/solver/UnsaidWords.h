#pragma once

#include <string>
#include <unordered_set>

namespace Solver {

// What players may lay, but the game itself never does: neither a bot nor a card that suggests a word.
using UnsaidWords = std::unordered_set<std::string>;

} // namespace Solver
