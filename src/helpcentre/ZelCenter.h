#pragma once

#include "platform/objects/Singleton.h"

namespace OstrelConnector {
class QueueExecutor;
}

namespace ZelCenterTool {

class PrivacyManager;
class TermsWrapper;

// The host of the help centre, at the root of its object.
class ZelCenter : public Singleton<ZelCenter> {
public:
    static void Init(OstrelConnector::QueueExecutor& queue);
    // Whether its panels cover the game.
    static bool IsOpen();
    // Null while there is no help centre.
    static TermsWrapper* TermsOfService();

    // Shows the container while one of its panels is open.
    void UpdateContainer();

protected:
    void OnWake() override;

private:
    Ref<SceneObject> _container; // active exactly while the help centre is open
    Ref<PrivacyManager> _privacyManager;
    Ref<TermsWrapper> _terms;
    PUBLISH(ZelCenter, Singleton<ZelCenter>, _container, _privacyManager, _terms)
};

} // namespace ZelCenterTool
