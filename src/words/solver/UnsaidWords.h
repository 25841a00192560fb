#pragma once

#include <functional>
#include <set>
#include <string>

namespace Solver {

// What players may lay, but the game itself never does: neither a bot nor a card that suggests a word.
using UnsaidWords = std::set<std::string, std::less<>>;

} // namespace Solver
