#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

namespace OstrelConnector {
class QueueExecutor;
struct Settings;
} // namespace OstrelConnector

namespace ZelCenterTool {

// Knows whether the player has accepted the terms of service. The backend's word counts.
class PrivacyManager : public Component {
public:
    // After every reply with the backend's settings, as long as they aren't accepted.
    Event<> OnTermsOfServiceNeedsAccepting;

    void Init(OstrelConnector::QueueExecutor& queue);
    static bool HasAcceptedTermsOfService();
    // Counts at once; a refusal of the backend takes it back.
    void AcceptTermsOfService();

private:
    static void SetHasAcceptedTermsOfService(bool accepted);
    void TellBackend();
    void UpdateTermsOfServiceState(const OstrelConnector::Settings& settings);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    PUBLISH(PrivacyManager, Component)
};

} // namespace ZelCenterTool
