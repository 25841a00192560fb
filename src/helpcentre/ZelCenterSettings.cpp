/*
 * Loads the settings on first use and keeps them per world, so later calls return the same object.
 */
#include "helpcentre/ZelCenterSettings.h"

#include "platform/files/AuthoredRecord.h"
#include "platform/objects/WorldValue.h"

namespace ZelCenterTool {

namespace {

const WorldValue<std::shared_ptr<ZelCenterSettings>> s_settings;

} // namespace

ZelCenterSettings& ZelCenterSettings::Instance()
{
    std::shared_ptr<ZelCenterSettings>& settings = *s_settings;
    if (!settings) settings = LoadAuthored<ZelCenterSettings>("settings/help_centre.json");
    // Without a loaded record, the defaults apply: empty addresses and the theme's own colours.
    if (!settings) settings = std::make_shared<ZelCenterSettings>();
    return *settings;
}

} // namespace ZelCenterTool
