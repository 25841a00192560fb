#pragma once

#include "helpcentre/ZelCenterTheme.h"
#include "platform/json/Record.h"

#include <string>
#include <string_view>

namespace ZelCenterTool {

// The settings of the help centre, from assets/settings/help_centre.json. In the addresses of the help desk and the
// terms, "{0}" stands for the language, as in "de" or "en-us".
struct ZelCenterSettings {
    std::string helpDeskAddress;  // the part before "categories.json"; if empty, the backend is the help desk
    std::string termsPageAddress; // if empty, the backend has the page

    // Each of these has a button, which is hidden unless the address is valid.
    std::string supportEmailAddress;
    std::string twitterProfileAddress;
    std::string facebookProfileAddress;
    std::string websiteAddress;

    ZelCenterTheme theme;
    FIELDS(ZelCenterSettings, helpDeskAddress, termsPageAddress, supportEmailAddress, twitterProfileAddress,
           facebookProfileAddress, websiteAddress, theme)

    // The game's name in e-mails to the support.
    static constexpr std::string_view GameKey = "tarnwick";

    // Returns the settings of the current world.
    static ZelCenterSettings& Instance();
};

} // namespace ZelCenterTool
