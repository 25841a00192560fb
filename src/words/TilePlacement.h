#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>

// A letter on a square, as bot scripts and the tutorial name it.
struct TilePlacement {
    std::string m_letter;
    int32_t m_x = 0;
    int32_t m_y = 0;
    FIELDS(TilePlacement, m_letter, m_x, m_y)
};
