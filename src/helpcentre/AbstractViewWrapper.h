#pragma once

#include "platform/objects/Component.h"

namespace ZelCenterTool {

// A panel of the help centre, which is open as long as one of them is.
class AbstractViewWrapper : public Component {
public:
    void Open();
    void Close();

private:
    PUBLISH(AbstractViewWrapper, Component)
};

} // namespace ZelCenterTool
