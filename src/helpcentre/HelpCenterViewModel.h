#pragma once

#include <cstdint>
#include <string>

namespace ZelCenterTool {

// What a page is about: a topic of the help desk, or a section of one.
struct HelpCenterViewModel {
    int64_t Id = 0;
    std::string Name;
};

} // namespace ZelCenterTool
