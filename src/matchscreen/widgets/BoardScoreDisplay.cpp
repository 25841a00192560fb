/*
 * Waits for the given delay plus the display time, then ends.
 */
#include "matchscreen/widgets/BoardScoreDisplay.h"

Sequence BoardScoreDisplay::ShowWordScore(float delay, int32_t score, std::vector<Ref<ActiveLetterTile>> tiles)
{
    co_await Seconds(delay + m_wordScoreDisplayTime);
}
