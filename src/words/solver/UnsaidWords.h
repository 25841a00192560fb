#pragma once

#include <string>
#include <unordered_set>

namespace Solver {

// Words that players may lay, but that the game itself never uses: neither do bots, nor cards that suggest a word.
using UnsaidWords = std::unordered_set<std::string>;

} // namespace Solver
