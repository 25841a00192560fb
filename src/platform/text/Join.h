#pragma once

#include <string>
#include <vector>

// With commas; empty parts keep their place.
inline std::string Join(const std::vector<std::string>& parts)
{
    std::string joined;
    for (const std::string& part : parts)
        joined += (&part == parts.data() ? "" : ",") + part;
    return joined;
}
