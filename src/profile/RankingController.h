#pragma once

#include "platform/objects/Singleton.h"

#include <string>
#include <vector>

// Knows the sprites that surround a portrait in each league. The lists are ordered by the league's id. Leagues beyond
// the end of a list get its last sprite.
class RankingController : public Singleton<RankingController> {
public:
    const std::string& GetRankingFrameName(int league, bool small) const;
    // Return "" if the league has no such banner.
    const std::string& GetFrameBanner1Name(int league) const; // hangs from the middle
    const std::string& GetFrameBanner2Name(int league) const; // at both sides

private:
    std::vector<std::string> m_framesForRankingSmall;
    std::vector<std::string> m_framesForRankingBig;
    std::vector<std::string> m_frameBanners1;
    std::vector<std::string> m_frameBanners2;
    PUBLISH(RankingController, Singleton<RankingController>, m_framesForRankingSmall, m_framesForRankingBig,
            m_frameBanners1, m_frameBanners2)
};
