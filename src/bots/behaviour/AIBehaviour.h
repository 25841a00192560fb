#pragma once

#include "match/TilebagBotDistribution.h"

#include <cstdint>
#include <string>
#include <vector>

struct TWUserState;

// Whom a bot claims to be.
struct BotProfile {
    std::string m_name = "AUTO";
    std::string m_fakeTag = "0000";
    int32_t m_tileBack = 1;
    std::string avatarUrl;
    FIELDS(BotProfile, m_name, m_fakeTag, m_tileBack, avatarUrl)
};

// The seed of the tile bag in one language.
struct LocalicedSeeds {
    Language m_language = Language::en;
    int32_t m_seed = -1;
    FIELDS(LocalicedSeeds, m_language, m_seed)
};

// How a bot plays. Authored.
struct AIBehaviour {
    BotProfile m_botProfile;
    bool m_dontCreateBoosters = false;           // nobody gets booster cards
    std::vector<std::string> m_selectedBoosters; // its cards
    bool m_useFixedTileBag = false;
    std::vector<LocalicedSeeds> m_tileBagSeeds;    // of matches without a server
    std::vector<TilebagBotDistribution> m_tileBag; // one a language
    FIELDS(AIBehaviour, m_botProfile, m_dontCreateBoosters, m_selectedBoosters, m_useFixedTileBag, m_tileBagSeeds,
           m_tileBag)

    bool GetDontCreateBoosters() const { return m_dontCreateBoosters; }
    bool IsUsedFixedTileBag() const { return m_useFixedTileBag; }
    // -1: any.
    int32_t GetTileBagSeedForLanguage(Language language) const;
    // As if it were a player: its tile back and its cards.
    TWUserState GetAITarnwickPlayerState() const;
};
