#pragma once

#include <cstdint>
#include <string>
#include <vector>

enum class BoosterSelectType : int32_t { Tournament = 0, Classic = 1, Friend = 2, NoSelection = 3 };

class BoosterHelper {
public:
    // Internal names, of which some may be empty. What is written into it belongs to the player's document.
    static std::vector<std::string>& GetSelectedHand(BoosterSelectType selectType);
};
