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

struct ZelCenterEventArgs {
    ZelCenterEventArgs(std::string_view element, ZelCenterEventType type)
        : Element(StringExtension::ApplyEventFormatting(element)),
          Value(type == ZelCenterEventType::ZelCenterClose || type == ZelCenterEventType::ToggleOff ? "close" : "open"),
          Type(type)
    {
    }

    std::string Screen = "zel_center";
    std::string Element; // "view_help_center"
    std::string Value;
    ZelCenterEventType Type;
};

} // namespace ZelCenterTool
