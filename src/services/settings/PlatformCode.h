#pragma once

#include "platform/device/Device.h"

#include <cstdint>

// Messages and gifts may be meant for one platform: 1 Android, 2 iOS, 3 the web; -1 for all. Computers get all of them.
inline bool IsForThisPlatform(int32_t platform)
{
    const std::string own = Device::Current().GetPlatform();
    if (own == "android") return platform == -1 || platform == 1;
    if (own == "ios") return platform == -1 || platform == 2;
    if (own == "webgl") return platform == -1 || platform == 3;
    return true;
}
