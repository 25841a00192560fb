#include "helpcentre/ZelCenter.h"

#include "helpcentre/PrivacyManager.h"
#include "helpcentre/TermsWrapper.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(ZelCenterTool::ZelCenter)

namespace ZelCenterTool {

void ZelCenter::Init(OstrelConnector::QueueExecutor& queue)
{
    const ZelCenter* host = Instance();
    if (host && host->_privacyManager) host->_privacyManager->Init(queue);
}

void ZelCenter::OnWake()
{
    Singleton::OnWake();
    NavigationManager::LeaveBackKeyTo(*_container);
}

bool ZelCenter::IsOpen()
{
    const ZelCenter* host = Instance();
    return host && host->_container && host->_container->IsActive();
}

TermsWrapper* ZelCenter::TermsOfService()
{
    const ZelCenter* host = Instance();
    return host ? host->_terms.Get() : nullptr;
}

void ZelCenter::UpdateContainer() { _container->SetActive(_terms->GetObject().IsActiveSelf()); }

} // namespace ZelCenterTool
