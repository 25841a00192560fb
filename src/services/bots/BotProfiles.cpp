#include "services/bots/BotProfiles.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Random.h"

#include <algorithm>

namespace {

constexpr std::string_view LastProfileKey = "botIndex"; // preference: the index of the last profile

} // namespace

std::shared_ptr<const BotProfiles> BotProfiles::Load(std::string_view name)
{
    return LoadAuthored<BotProfiles>("bots/profiles/" + std::string(name) + ".json");
}

const BotProfile& BotProfiles::GetRandomProfile() const
{
    Preferences& preferences = Preferences::Current();
    const auto count = static_cast<int32_t>(m_botProfiles.size());
    int64_t index = 0;
    if (preferences.Has(LastProfileKey)) {
        // Goes on through the list by less than a third of it, so that no profile comes back soon.
        const int32_t step = Random::Range(1, std::max(2, count / 3));
        // An update of the game may have made the list shorter.
        const int64_t last = std::clamp<int64_t>(preferences.Get(LastProfileKey, int64_t{0}), 0, count - 1);
        index = (last + step) % count;
        const auto pictureOf = [this](int64_t bot) { return m_botProfiles[static_cast<size_t>(bot)].avatarUrl; };
        // Skips profiles with the last one's picture.
        while (!pictureOf(last).empty() && pictureOf(index) == pictureOf(last) && index != last)
            index = (index + 1) % count;
        Debug::LogWarning("BOT INDEX " + std::to_string(index));
    } else {
        index = Random::Range(0, count);
    }
    preferences.Set(LastProfileKey, index);
    return m_botProfiles.at(static_cast<size_t>(index));
}

const BotProfile* BotProfiles::GetProfileWithName(std::string_view botName) const
{
    const auto found = std::ranges::find(m_botProfiles, botName, &BotProfile::m_name);
    return found == m_botProfiles.end() ? nullptr : &*found;
}
