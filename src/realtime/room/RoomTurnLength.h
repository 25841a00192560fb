#pragma once

#include <cstdint>

// How long every room leaves a turn open, in milliseconds. It must cover the effects that open the turn, the time on
// the clock (`m_defaultTurnLength` of `match_table`), and what a card adds to it.
constexpr int64_t RoomTurnLength = 90'000;
