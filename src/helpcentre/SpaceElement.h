#pragma once

#include "helpcentre/BaseElement.h"

namespace ZelCenterTool {

// Room between others, as high as its template says.
class SpaceElement : public BaseElement {
    PUBLISH(SpaceElement, BaseElement)
};

} // namespace ZelCenterTool
