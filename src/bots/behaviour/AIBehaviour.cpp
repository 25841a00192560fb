/*
 * Answers queries on a bot's authored settings.
 */
#include "bots/behaviour/AIBehaviour.h"

#include "services/TWUserState.h"

#include <algorithm>

int32_t AIBehaviour::GetTileBagSeedForLanguage(Language language) const
{
    // If a language has several entries, the first one counts. The -1 also equals the default of
    // an entry's seed.
    const auto found = std::ranges::find(m_tileBagSeeds, language, &LocalicedSeeds::m_language);
    return found == m_tileBagSeeds.end() ? -1 : found->m_seed;
}

TWUserState AIBehaviour::GetAITarnwickPlayerState() const
{
    TWUserState state;
    state.TileBackId = m_botProfile.m_tileBack;
    state.SelectedBoosters = m_selectedBoosters;
    return state;
}
