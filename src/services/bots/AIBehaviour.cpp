/*
 * Picks out and equips a computer opponent from an authored JSON record. The spans of level and
 * trophies decide whether the bot suits a player, while its profile and cards are turned into the
 * same state and user records that real players have. The user is built once and kept, so the
 * profile has to be set before it is first asked for. Turn times are drawn anew at each call.
 */
#include "services/bots/AIBehaviour.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/objects/Random.h"
#include "services/bots/RandomNumberGenerator.h"
#include "services/player/TWUserState.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>

namespace {

constexpr int32_t MostTrophyDifference = 50; // between the bot and the player
constexpr int32_t UploadedPicture = 1;       // the value of `avatarId2` that shows a picture of the user's own

} // namespace

std::shared_ptr<const AIBehaviour> AIBehaviour::Load(std::string_view name)
{
    return LoadAuthored<AIBehaviour>("bots/" + std::string(name) + ".json");
}

bool AIBehaviour::Suits(int32_t level, int32_t trophies) const
{
    return level >= m_levelSpanLow && level <= m_levelSpanHigh && trophies >= m_trophySpanLow &&
           trophies <= m_trophySpanHigh;
}

int32_t AIBehaviour::GetTileBagSeedForLanguage(Language language) const
{
    const auto found = std::ranges::find(m_tileBagSeeds, language, &LocalicedSeeds::m_language);
    return found == m_tileBagSeeds.end() ? -1 : found->m_seed; // -1: any seed
}

TWUserState AIBehaviour::GetAITarnwickPlayerState() const
{
    TWUserState state;
    state.TileBackId = m_botProfile.m_tileBack;
    state.SelectedBoosters = m_selectedBoosters;
    return state;
}

const std::shared_ptr<TarnwickUser>& AIBehaviour::GetAITarnwickUser()
{
    // Keeps the drawn trophies the same for the whole match. A later `SetBotProfile` no longer
    // changes this user.
    if (m_user) return m_user;
    TWPublicUserState publicState;
    // A level is expressed by experience, here the least that reaches it.
    publicState.userExperience = GameConfigMethods::GetLevelConfigForLevel(m_displayLevel).minXp;
    TWPublicReadWriteUserState readWriteState;
    // Without the lower bound, a player with 20 trophies and a draw of -50 would give the bot -30.
    readWriteState.trophies = std::max(0, UserMethods::PublicPlayerState().trophies +
                                              Random::Range(-MostTrophyDifference, MostTrophyDifference));

    m_user = std::make_shared<TarnwickUser>();
    m_user->userId = UserId;
    m_user->username = m_user->userNameForTag = m_botProfile.m_name;
    m_user->userNameDigitTag = m_botProfile.m_fakeTag;
    m_user->publicClientReadState = WriteJson(publicState);
    m_user->publicClientReadWriteState = WriteJson(readWriteState);
    if (!m_botProfile.avatarUrl.empty()) {
        m_user->avatarId2 = UploadedPicture;
        m_user->applicationAvatarUrl = m_botProfile.avatarUrl;
    }
    return m_user;
}

float AIBehaviour::GetTurnTime() const
{
    if (!m_randomizeTime) return m_minimumTurnTime;
    const float time = RandomNumberGenerator::Normal(m_randomTurnTimeMean, m_randomTurnTimeSpread);
    // A normal distribution has no limits. With the default bounds, a draw of 70 becomes 60, and
    // one of 4 becomes 10.
    return std::max(m_minimumTurnTime, std::min(time, m_maximumTurnTime));
}

// Adds the events of the social behaviour, such as emotes, to the bot's own.
void AIBehaviour::CloneSocialBehavior()
{
    // Each call appends the events again, so call it once for each copy.
    if (m_socialBehavior.empty()) return;
    if (const auto social = Load(m_socialBehavior))
        m_AiEvents.insert(m_AiEvents.end(), social->m_AiEvents.begin(), social->m_AiEvents.end());
}
