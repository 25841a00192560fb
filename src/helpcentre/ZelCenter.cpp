#include "helpcentre/ZelCenter.h"

namespace ZelCenterTool {

bool ZelCenter::IsOpen()
{
    const ZelCenter* host = Instance();
    return host && host->_container && host->_container->IsActive();
}

} // namespace ZelCenterTool
