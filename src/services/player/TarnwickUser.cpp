/*
 * Derives what panels show about a user, such as name, experience and level, from the record and
 * its public documents. The level and its config both start from `GetExperience`, so outside
 * production the debug override reaches them too, and for every user alike.
 */
#include "services/player/TarnwickUser.h"

#include "platform/files/Preferences.h"
#include "platform/text/Text.h"
#include "services/KestrinHost.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

namespace {

constexpr size_t LongestName = 12; // characters; longer ones are cut to nine and three dots

} // namespace

TWPublicUserState TarnwickUser::GetPublicUserState() const { return GetPublicClientReadState<TWPublicUserState>(); }

TWPublicReadWriteUserState TarnwickUser::GetPublicReadWriteUserState() const
{
    const auto player = UserMethods::Player();
    // Compares ids, not objects: another record of the same user gets the local copy too.
    if (player && player->userId == userId) return UserMethods::PublicPlayerState();
    return TWPublicReadWriteUserState::GetPublicReadWriteUserStateFromString(publicClientReadWriteState);
}

std::string TarnwickUser::GetUsernameTruncated() const
{
    if (!username) return "";
    if (username->starts_with("auto") && !userNameForTag) { // the player hasn't chosen a name yet
        // Until the login is done, the player's own record gets the guest's name as well.
        const auto player = UserMethods::LoggedIn() ? UserMethods::Player() : nullptr;
        const bool isOwn = player && player->userId == userId;
        return ToUpperCase(Text(isOwn ? "ui.local_player_name" : "ui.guest_name"));
    }

    return ToUpperCase(Shorten(userNameForTag.value_or(*username), LongestName, LongestName - 3));
}

int32_t TarnwickUser::GetExperience() const
{
    // The debug menu can override the experience.
    if (!KestrinHost::IsProduction() && Preferences::Current().Get("allowXpModifications", 0) == 1)
        return static_cast<int32_t>(Preferences::Current().Get("experience", 0));
    return GetPublicUserState().userExperience;
}

int32_t TarnwickUser::GetLevel() const
{
    // `IsTutorial` is about the player of this device, whoever this user is.
    return CommonHelper::IsTutorial() ? 0 : GameConfigMethods::GetLevelForExperience(GetExperience());
}

int32_t TarnwickUser::GetNextLevel() const
{
    // With a highest level of 50, the levels 49 and 50 both give 50.
    return std::min(GetLevel() + 1, GameConfigMethods::GetGameConfig().maxLevel);
}

bool TarnwickUser::WillLevelUp(int32_t newXp) const
{
    // At the highest level there is nothing left to reach. Below it, meeting `maxXp` exactly is
    // enough: if that is 100, 99 stays and 100 rises.
    return GetLevel() < GameConfigMethods::GetGameConfig().maxLevel &&
           newXp >= GetLevelConfig().maxXp; // where the level ends
}

LevelConfig TarnwickUser::GetLevelConfig() const
{
    // Follows the experience even in the tutorial, while `GetLevel` returns 0.
    return GameConfigMethods::GetLevelConfigForExperience(GetExperience());
}
