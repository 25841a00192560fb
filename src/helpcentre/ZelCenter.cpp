#include "helpcentre/ZelCenter.h"

REGISTER_COMPONENT(ZelCenterTool::ZelCenter)

namespace ZelCenterTool {

bool ZelCenter::IsOpen()
{
    const ZelCenter* host = Instance();
    return host && host->_container && host->_container->IsActive();
}

} // namespace ZelCenterTool
