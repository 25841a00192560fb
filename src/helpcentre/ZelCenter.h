#pragma once

#include "helpcentre/ZelCenterEventArgs.h"
#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <array>
#include <memory>
#include <string>

namespace OstrelConnector {
class HttpExecutor;
class QueueExecutor;
} // namespace OstrelConnector

namespace ZelCenterTool {

class AbstractViewWrapper;
class DataManagementWrapper;
class HelpCenterWrapper;
class PrivacyManager;
class TermsWrapper;

// The help centre, with its three panels: help pages, terms of service and the player's data. The game reaches it
// through the functions of this class.
class ZelCenter : public Singleton<ZelCenter> {
public:
    // Raised when players do something in the help centre, and when it opens or closes.
    Event<const ZelCenterEventArgs&> OnInteraction;

    static void Init(OstrelConnector::QueueExecutor& queue);
    static bool IsOpen();
    static void Close();
    // The panels. These functions return null if no scene has a help centre.
    static HelpCenterWrapper* HelpCenter();
    static TermsWrapper* TermsOfService();
    static DataManagementWrapper* DataManagement();
    // Raises `OnInteraction`.
    static void TriggerEvent(std::string_view element, ZelCenterEventType type = ZelCenterEventType::Interaction);

    // The addresses lead to texts in the game's language.
    static std::string GetHelpDeskAddress();
    static std::string GetTermsPageAddress();
    // Returns null before `Init`.
    static std::shared_ptr<OstrelConnector::HttpExecutor> GetHttpExecutor();
    // Returns the lines of an e-mail to the support that describe the game, the player and the device.
    static std::string DescribePlayer();

protected:
    void OnWake() override;

private:
    void OnWrapperOpenedHandler();
    void OnWrapperClosedHandler();
    std::array<AbstractViewWrapper*, 3> ViewWrappers() const;
    // Returns the address in `setting` or, if that is empty, the one that `pathOnBackend` has on the game's backend.
    static std::string GetAddress(const std::string& setting, std::string_view pathOnBackend);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    Ref<SceneObject> _container; // active exactly while the help centre is open
    Ref<PrivacyManager> _privacyManager;
    Ref<HelpCenterWrapper> _helpCenter;
    Ref<TermsWrapper> _terms;
    Ref<DataManagementWrapper> _dataManagement;
    PUBLISH(ZelCenter, Singleton<ZelCenter>, _container, _privacyManager, _helpCenter, _terms, _dataManagement)
};

} // namespace ZelCenterTool
