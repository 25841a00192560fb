#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

namespace ZelCenterTool {

// A panel of the help centre: the help pages, the terms of service or the player's data. The help centre is open as
// long as one of its panels is.
class AbstractViewWrapper : public Component {
public:
    Event<> OnWrapperOpened;
    Event<> OnWrapperClosed;

    virtual void Open();
    void Close();

private:
    PUBLISH(AbstractViewWrapper, Component)
};

} // namespace ZelCenterTool
