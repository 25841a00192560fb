#include "helpcentre/AbstractViewWrapper.h"

#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::AbstractViewWrapper)

namespace ZelCenterTool {

void AbstractViewWrapper::Open()
{
    GetObject().SetActive(true);
    ZelCenter::Instance()->UpdateContainer();
}

void AbstractViewWrapper::Close()
{
    GetObject().SetActive(false);
    ZelCenter::Instance()->UpdateContainer();
}

} // namespace ZelCenterTool
