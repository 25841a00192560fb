/*
 * Switches the panel's object first and raises the event afterwards, so that listeners find the
 * panel in its new state.
 */
#include "helpcentre/AbstractViewWrapper.h"

#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::AbstractViewWrapper)

namespace ZelCenterTool {

void AbstractViewWrapper::Open()
{
    GetObject().SetActive(true);
    OnWrapperOpened();
}

void AbstractViewWrapper::Close()
{
    GetObject().SetActive(false);
    OnWrapperClosed();
}

} // namespace ZelCenterTool
