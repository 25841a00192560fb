#pragma once

#include "match/TilebagBotDistribution.h"

// How a bot plays. Authored.
struct AIBehaviour {
    bool m_dontCreateBoosters = false; // nobody gets booster cards
    bool m_useFixedTileBag = false;
    std::vector<TilebagBotDistribution> m_tileBag; // one a language
    FIELDS(AIBehaviour, m_dontCreateBoosters, m_useFixedTileBag, m_tileBag)

    bool GetDontCreateBoosters() const { return m_dontCreateBoosters; }
    bool IsUsedFixedTileBag() const { return m_useFixedTileBag; }
};
