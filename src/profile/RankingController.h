#pragma once

#include "platform/objects/Singleton.h"

#include <string>
#include <vector>

// What the leagues look like around a portrait: names of sprites, by the league's id. Leagues beyond the end of a list
// look like its last.
class RankingController : public Singleton<RankingController> {
public:
    const std::string& GetRankingFrameName(int league, bool small) const;
    // Empty: the league has none.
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
