/*
 * Connects the panel's two buttons, one that shows the terms in the browser and one that accepts
 * them, and reports both the opening of the panel and the visit to the page.
 */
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
    Open();
}

void TermsWrapper::Open()
{
    AbstractViewWrapper::Open();
    ZelCenter::TriggerEvent("terms_view");
}

bool TermsWrapper::HasBeenAccepted() { return PrivacyManager::HasAcceptedTermsOfService(); }

Event<>& TermsWrapper::OnNeedsAccepting() { return _privacyManager->OnTermsOfServiceNeedsAccepting; }

void TermsWrapper::OnOpenTermsButtonClick()
{
    ZelCenter::TriggerEvent("terms_browser_page_from_popup");
    Device::Current().OpenAddress(ZelCenter::GetTermsPageAddress());
}

void TermsWrapper::OnAcceptTermsButtonClick()
{
    // The acceptance is recorded first, so the callback already runs with it, and the panel closes
    // only after the callback has returned.
    _privacyManager->AcceptTermsOfService();
    // Calling an empty `std::function` would throw.
    if (_acceptCallback) _acceptCallback(true); // never false: players can't decline
    Close();
}

} // namespace ZelCenterTool
