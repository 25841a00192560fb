#pragma once

#include "helpcentre/ZelCenterTheme.h"
#include "platform/json/Record.h"

#include <string>
#include <string_view>

namespace ZelCenterTool {

// Where help is found: assets/settings/help_centre.json. "{0}" stands for the language, as in "de" or "en-us".
struct ZelCenterSettings {
    std::string helpDeskAddress;  // up to "categories.json"; empty: the backend's own help desk
    std::string termsPageAddress; // empty: the backend's own page
    std::string supportEmailAddress;
    std::string twitterProfileAddress;
    std::string facebookProfileAddress;
    std::string websiteAddress; // without one of these four, its button is gone
    ZelCenterTheme theme;
    FIELDS(ZelCenterSettings, helpDeskAddress, termsPageAddress, supportEmailAddress, twitterProfileAddress,
           facebookProfileAddress, websiteAddress, theme)

    // This game, as the help desk and the support know it.
    static constexpr std::string_view GameKey = "tarnwick";

    // The current world's.
    static ZelCenterSettings& Instance();
};

} // namespace ZelCenterTool
