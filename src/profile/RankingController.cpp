/*
 * Turns a league's number into the names of its frame and banners, using one list for each kind.
 */
#include "profile/RankingController.h"

#include <algorithm>

REGISTER_COMPONENT(RankingController)

namespace {

const std::string& Pick(const std::vector<std::string>& names, int league)
{
    // With 5 names, league -2 gives the first and 9 the last. Negative numbers are raised to 0
    // before the cast, which would make them huge. `names` must not be empty.
    return names[std::min(names.size() - 1, static_cast<size_t>(std::max(0, league)))];
}

} // namespace

const std::string& RankingController::GetRankingFrameName(int league, bool small) const
{
    return Pick(small ? m_framesForRankingSmall : m_framesForRankingBig, league);
}

const std::string& RankingController::GetFrameBanner1Name(int league) const { return Pick(m_frameBanners1, league); }
const std::string& RankingController::GetFrameBanner2Name(int league) const { return Pick(m_frameBanners2, league); }
