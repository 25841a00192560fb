#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The player that a bot pretends to be.
struct BotProfile {
    std::string m_name = "AUTO";
    std::string m_fakeTag = "0000"; // the digits behind the name, which tell players of one name apart
    int32_t m_tileBack = 1;
    std::string avatarUrl; // may be empty
    FIELDS(BotProfile, m_name, m_fakeTag, m_tileBack, avatarUrl)
};

// All players that bots can pretend to be.
struct BotProfiles {
    std::vector<BotProfile> m_botProfiles;
    FIELDS(BotProfiles, m_botProfiles)

    // In templates "bot_profiles:NAME".
    static constexpr std::string_view AssetPrefix = "bot_profiles";
    static std::shared_ptr<const BotProfiles> Load(std::string_view name);

    // Never returns the same profile or the same picture twice in a row on a device.
    const BotProfile& GetRandomProfile() const;
    // Null if no profile has the name.
    const BotProfile* GetProfileWithName(std::string_view botName) const;
};
