#pragma once

#include "connector/Users.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace OstrelConnector {

// What the backend wants every client to know: its clock, and the game's configuration as named texts.
struct Settings : Response {
    struct SettingProperty {
        std::string key;
        OptionalText value;
        FIELDS(SettingProperty, key, value)

        // Returns false if there is no value. Throws if the value is neither "true" nor "false", in any case and with
        // any white space around it.
        bool ToBool() const;
    };
    struct BannerCampaign {
        OptionalText foreignKey;
        OptionalText name;
        int32_t frequency = 0;
        OptionalText config;
        FIELDS(BannerCampaign, foreignKey, name, frequency, config)
    };

    std::optional<std::vector<SettingProperty>> properties;
    int64_t timestamp = 0;      // milliseconds since 1970
    double mainRefreshTime = 0; // not used by the game
    double chatRefreshTime = 0; // not used by the game
    OptionalText adConfig;
    std::optional<std::vector<BannerCampaign>> bannerCampaigns;

    // Returns the first property with this key, or null.
    const SettingProperty* GetProperty(std::string_view key) const;

    VIRTUAL_FIELDS(Settings, Response, properties, timestamp, mainRefreshTime, chatRefreshTime, adConfig,
                   bannerCampaigns)
};

struct RequestSettings : Request<Settings> {
    static constexpr APIAttribute Api = {.uri = "game/common/settings",
                                         .description = "Gets the settings from the server."};
    OptionalText adConfigId;
    std::shared_ptr<User> user = std::make_shared<User>();
    REQUEST_FIELDS(RequestSettings, Request, adConfigId, user)
};

} // namespace OstrelConnector
