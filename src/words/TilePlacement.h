#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>

// A letter and the square on which it is placed, for bot scripts and the tutorial.
struct TilePlacement {
    std::string m_letter;
    int32_t m_x = 0;
    int32_t m_y = 0;
    FIELDS(TilePlacement, m_letter, m_x, m_y)
};
