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

// The host of the help centre, at the root of its object.
class ZelCenter : public Singleton<ZelCenter> {
public:
    // What players do there, and that it opens and closes.
    Event<const ZelCenterEventArgs&> OnInteraction;

    static void Init(OstrelConnector::QueueExecutor& queue);
    // Whether its panels cover the game.
    static bool IsOpen();
    static void Close();
    // Null while there is no help centre.
    static HelpCenterWrapper* HelpCenter();
    static TermsWrapper* TermsOfService();
    static DataManagementWrapper* DataManagement();
    static void TriggerEvent(std::string_view element, ZelCenterEventType type = ZelCenterEventType::Interaction);

    // In the game's language.
    static std::string GetHelpDeskAddress();
    static std::string GetTermsPageAddress();
    // Null until there is a backend.
    static std::shared_ptr<OstrelConnector::HttpExecutor> GetHttpExecutor();
    // What a letter to the support says about the game and its player.
    static std::string DescribePlayer();

protected:
    void OnWake() override;

private:
    void OnWrapperOpenedHandler();
    void OnWrapperClosedHandler();
    std::array<AbstractViewWrapper*, 3> ViewWrappers() const;
    static std::string GetAddress(const std::string& setting, std::string_view onBackend);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    Ref<SceneObject> _container; // active exactly while the help centre is open
    Ref<PrivacyManager> _privacyManager;
    Ref<HelpCenterWrapper> _helpCenter;
    Ref<TermsWrapper> _terms;
    Ref<DataManagementWrapper> _dataManagement;
    PUBLISH(ZelCenter, Singleton<ZelCenter>, _container, _privacyManager, _helpCenter, _terms, _dataManagement)
};

} // namespace ZelCenterTool
