#pragma once

#include "platform/json/Record.h"

#include <string>
#include <vector>

// What the shop and the boosters take from the server's settings.
struct CommerceConfig {
    std::vector<std::string> StartBoosters = {"first_aid", "new_hand", "freeze_time"}; // everybody's
    FIELDS(CommerceConfig, StartBoosters)
};
