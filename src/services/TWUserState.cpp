/*
 * Finds the version of the player's document that belongs to this build, from a built-in number
 * and the list in the game config.
 */
#include "services/TWUserState.h"

#include "services/GameConfigMethods.h"
#include "services/Methods.h"

#include <algorithm>
#include <sstream>

namespace {

// "1.4.0" as numbers that compare in their order.
std::vector<int> ReadVersion(const std::string& text)
{
    std::vector<int> numbers;
    std::istringstream stream(text);
    // A part that isn't a number counts as 0. "1.10" gives {1, 10}, which comes after {1, 9},
    // unlike in a comparison of the texts.
    for (std::string part; std::getline(stream, part, '.');)
        numbers.push_back(ReadJson<int>(part).value_or(0));
    return numbers;
}

} // namespace

int32_t TWUserState::GetPlayerStateVersion()
{
    int32_t result = UserStateVersion;
    const auto* queue = Methods::QueueExecutor();
    const auto& versions = GameConfigMethods::GetGameConfig().versionsUpdatingPlayerState;
    if (!queue || !versions) return result;
    const std::vector<int> own = ReadVersion(queue->Version.value_or(""));
    // Entries for later game versions are skipped. Of the others that exceed the built-in number,
    // the last in the list decides.
    for (const VersionWithUpdatedPlayerState& version : *versions)
        if (ReadVersion(version.versionNumber) <= own && version.userStateVersion > UserStateVersion)
            result = version.userStateVersion;
    return result;
}
