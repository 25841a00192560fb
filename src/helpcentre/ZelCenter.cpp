/*
 * Gives the game static access to the one help centre and keeps its container active while a panel
 * is open. The static functions look up the instance on each call and manage without it if there
 * is none. Panels announce their opening and closing through events: the first to open activates
 * the container, and the last to close deactivates it. `Init` supplies the queue, which provides
 * the backend's address, the HTTP executor and the player's id.
 */
#include "helpcentre/ZelCenter.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/DataManagementWrapper.h"
#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/Localisation.h"
#include "helpcentre/PrivacyManager.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/device/Device.h"
#include "platform/text/Text.h"
#include "ui/navigation/NavigationManager.h"

#include <algorithm>

REGISTER_COMPONENT(ZelCenterTool::ZelCenter)

using namespace OstrelConnector;

namespace ZelCenterTool {

void ZelCenter::Init(QueueExecutor& queue)
{
    ZelCenter* host = Instance();
    if (!host) return;
    // Only the pointer is kept, so the queue must outlive its use here.
    host->_queueExecutor = &queue;
    if (host->_privacyManager) host->_privacyManager->Init(queue);
}

void ZelCenter::OnWake()
{
    Singleton::OnWake();
    NavigationManager::LeaveBackKeyTo(*_container); // while the help centre is open
    // All three panels must be assigned in the scene, since they are used without a null check.
    for (AbstractViewWrapper* panel : ViewWrappers()) {
        panel->OnWrapperOpened.Add(this, &ZelCenter::OnWrapperOpenedHandler);
        panel->OnWrapperClosed.Add(this, &ZelCenter::OnWrapperClosedHandler);
    }
}

bool ZelCenter::IsOpen()
{
    const ZelCenter* host = Instance();
    return host && host->_container && host->_container->IsActive();
}

void ZelCenter::Close()
{
    if (!IsOpen()) return;
    // The container isn't touched here: that is left to `OnWrapperClosedHandler`.
    for (AbstractViewWrapper* panel : Instance()->ViewWrappers())
        if (panel->GetObject().IsActiveSelf()) panel->Close();
}

HelpCenterWrapper* ZelCenter::HelpCenter()
{
    const ZelCenter* host = Instance();
    return host ? host->_helpCenter.Get() : nullptr;
}

TermsWrapper* ZelCenter::TermsOfService()
{
    const ZelCenter* host = Instance();
    return host ? host->_terms.Get() : nullptr;
}

DataManagementWrapper* ZelCenter::DataManagement()
{
    const ZelCenter* host = Instance();
    return host ? host->_dataManagement.Get() : nullptr;
}

void ZelCenter::TriggerEvent(std::string_view element, ZelCenterEventType type)
{
    if (const ZelCenter* host = Instance()) host->OnInteraction(ZelCenterEventArgs(element, type));
}

// In the paths below, "{0}" stands for the language.
std::string ZelCenter::GetHelpDeskAddress()
{
    return GetAddress(ZelCenterSettings::Instance().helpDeskAddress, "/api/v2/help_center/{0}/");
}

std::string ZelCenter::GetTermsPageAddress()
{
    return GetAddress(ZelCenterSettings::Instance().termsPageAddress, "/terms/{0}");
}

std::string ZelCenter::GetAddress(const std::string& setting, std::string_view pathOnBackend)
{
    std::string address = setting;
    // Without a help centre or before `Init`, an empty setting stays empty.
    if (const ZelCenter* host = Instance(); setting.empty() && host && host->_queueExecutor) {
        const std::string& backend = host->_queueExecutor->ApiUrl; // ends with "/api/"
        // With an `ApiUrl` of "X/api/", the terms page becomes "X/terms/{0}", and "X/terms/de"
        // once the language is filled in below. Searching from the end keeps an earlier "/api/"
        // within X.
        address = backend.substr(0, backend.rfind("/api/")) + std::string(pathOnBackend);
    }
    return FillText(address, {Localisation::GetCurrentCultureName()});
}

std::shared_ptr<HttpExecutor> ZelCenter::GetHttpExecutor()
{
    const ZelCenter* host = Instance();
    return host && host->_queueExecutor ? host->_queueExecutor->Executor : nullptr;
}

std::string ZelCenter::DescribePlayer()
{
    const ZelCenter* host = Instance();
    const QueueExecutor* queue = host ? host->_queueExecutor : nullptr;
    Device& device = Device::Current();
    // Before `Init`, the player's id is given as 0 and the version is left empty.
    return "G:" + std::string(ZelCenterSettings::GameKey) + "\n U:" + std::to_string(queue ? queue->UserId : 0) +
           "\n V:" + (queue ? queue->Version.value_or("") : "") + "\n L:" + Localisation::GetCurrentCultureName() +
           "\n D:" + device.GetModel() + " - " + device.GetPlatform() + " [" + device.GetLocale() + "]\n";
}

void ZelCenter::OnWrapperOpenedHandler()
{
    // A second panel that opens over the first must not report another opening.
    if (_container->IsActiveSelf()) return;
    _container->SetActive(true);
    TriggerEvent("main", ZelCenterEventType::ZelCenterOpen);
}

void ZelCenter::OnWrapperClosedHandler()
{
    const auto isOpen = [](const AbstractViewWrapper* panel) { return panel->GetObject().IsActiveSelf(); };
    // If the terms close while the help pages are still open, the container stays. The first check
    // prevents a second closing event when the container is already inactive.
    if (!_container->IsActiveSelf() || std::ranges::any_of(ViewWrappers(), isOpen)) return;
    // Sent before the deactivation, so listeners still find the container active.
    TriggerEvent("main", ZelCenterEventType::ZelCenterClose);
    _container->SetActive(false);
}

std::array<AbstractViewWrapper*, 3> ZelCenter::ViewWrappers() const
{
    return {_helpCenter.Get(), _terms.Get(), _dataManagement.Get()};
}

} // namespace ZelCenterTool
