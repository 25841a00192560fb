#pragma once

#include <cstdint>

// After how many milliseconds a room ends a turn by itself. That must be enough for the effects at the start of the
// turn, the time on the clock (`m_defaultTurnLength` of `match_table`), and the time that a card adds.
constexpr int64_t RoomTurnLength = 90'000;
