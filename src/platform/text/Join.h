#pragma once

#include <string>
#include <vector>

// Puts commas between all parts, empty ones included.
inline std::string Join(const std::vector<std::string>& parts)
{
    std::string joined;
    for (const std::string& part : parts)
        joined += (&part == parts.data() ? "" : ",") + part;
    return joined;
}
