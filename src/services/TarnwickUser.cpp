/*
 * Answers questions about a user's documents, experience and level. The level methods build on
 * `GetExperience`, and the game config turns its result into levels.
 */
#include "services/TarnwickUser.h"

#include "platform/files/Preferences.h"
#include "services/CommonHelper.h"
#include "services/GameConfigMethods.h"
#include "services/KestrinHost.h"
#include "services/UserMethods.h"

#include <algorithm>

TWPublicUserState TarnwickUser::GetPublicUserState() const { return GetPublicClientReadState<TWPublicUserState>(); }

TWPublicReadWriteUserState TarnwickUser::GetPublicReadWriteUserState() const
{
    const auto player = UserMethods::Player();
    // For the player of this device, the document in memory is used, as it includes changes that
    // this user's own string doesn't have yet.
    if (player && player->userId == userId) return UserMethods::PublicPlayerState();
    return TWPublicReadWriteUserState::GetPublicReadWriteUserStateFromString(publicClientReadWriteState);
}

int32_t TarnwickUser::GetExperience() const
{
    // The debug menu may lend the player some.
    if (!KestrinHost::IsProductionBuild() && Preferences::Current().Get("allowXpModifications", 0) == 1)
        return static_cast<int32_t>(Preferences::Current().Get("experience", 0));
    return GetPublicUserState().userExperience;
}

int32_t TarnwickUser::GetLevel() const
{
    // The tutorial counts as level 0, whatever the experience is.
    return CommonHelper::IsTutorial() ? 0 : GameConfigMethods::GetLevelForExperience(GetExperience());
}

int32_t TarnwickUser::GetNextLevel() const
{
    return std::min(GetLevel() + 1, GameConfigMethods::GetGameConfig().maxLevel);
}

bool TarnwickUser::WillLevelUp(int32_t newXp) const
{
    // `newXp` is the new total, not the gain: with a `maxXp` of 100, a total of 100 is enough and
    // 99 isn't. At the highest level the answer is false.
    return GetLevel() < GameConfigMethods::GetGameConfig().maxLevel && newXp >= GetLevelConfig().maxXp;
}

LevelConfig TarnwickUser::GetLevelConfig() const
{
    return GameConfigMethods::GetLevelConfigForExperience(GetExperience());
}
