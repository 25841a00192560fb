#pragma once

#include "helpcentre/StringExtension.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace ZelCenterTool {

enum class ZelCenterEventType : int32_t {
    ZelCenterOpen = 0,
    ZelCenterClose = 1,
    ToggleOn = 2,
    ToggleOff = 3,
    Interaction = 4
};

// Describes an interaction with the help centre, for the game's reports.
struct ZelCenterEventArgs {
    ZelCenterEventArgs(std::string_view element, ZelCenterEventType type)
        : Element(StringExtension::ApplyEventFormatting(element)),
          Value(type == ZelCenterEventType::ZelCenterClose || type == ZelCenterEventType::ToggleOff ? "close" : "open"),
          Type(type)
    {
    }

    std::string Screen = "zel_center";
    std::string Element; // what was used, such as "view_help_center"
    std::string Value;   // "open" or "close"
    ZelCenterEventType Type;
};

} // namespace ZelCenterTool
