#pragma once

#include "helpcentre/BaseElement.h"

namespace ZelCenterTool {

// The ways to the makers of the game. It is there if anybody reads letters.
class FooterBarElement : public BaseElement {
public:
    void Refresh();
    float GetHeight() const override;

private:
    PUBLISH(FooterBarElement, BaseElement)
};

} // namespace ZelCenterTool
