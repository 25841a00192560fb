#include "helpcentre/TermsWrapper.h"

#include "helpcentre/PrivacyManager.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::TermsWrapper)

namespace ZelCenterTool {

void TermsWrapper::OnWake()
{
    _openTermsButton->OnClick.Add(this, &TermsWrapper::OnOpenTermsButtonClick);
    _acceptTermsButton->OnClick.Add(this, &TermsWrapper::OnAcceptTermsButtonClick);
}

void TermsWrapper::Open(std::function<void(bool)> callback)
{
    _acceptCallback = std::move(callback);
    GetObject().SetActive(true);
    ZelCenter::Instance()->UpdateContainer();
}

bool TermsWrapper::HasBeenAccepted() { return PrivacyManager::HasAcceptedTermsOfService(); }

Event<>& TermsWrapper::OnNeedsAccepting() { return _privacyManager->OnTermsOfServiceNeedsAccepting; }

void TermsWrapper::OnOpenTermsButtonClick() { Device::Current().OpenAddress(_termsPageUrl); }

void TermsWrapper::OnAcceptTermsButtonClick()
{
    _privacyManager->AcceptTermsOfService();
    if (_acceptCallback) _acceptCallback(true);
    GetObject().SetActive(false);
    ZelCenter::Instance()->UpdateContainer();
}

} // namespace ZelCenterTool
