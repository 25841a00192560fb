#pragma once

#include "helpcentre/BaseElement.h"

namespace ZelCenterTool {

// Empty space between other elements, as high as its template says.
class SpaceElement : public BaseElement {
    PUBLISH(SpaceElement, BaseElement)
};

} // namespace ZelCenterTool
