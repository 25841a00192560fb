#pragma once

#include "helpcentre/PrivacyMethods.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <optional>

namespace OstrelConnector {
struct Settings;
} // namespace OstrelConnector

namespace ZelCenterTool {

// Knows whether the player has accepted the terms of service, where the backend's answer overrules the device's, and
// sends the backend the player's requests about their data.
class PrivacyManager : public Component {
public:
    // Raised after every reply with the backend's settings, as long as the terms aren't accepted.
    Event<> OnTermsOfServiceNeedsAccepting;

    void Init(OstrelConnector::QueueExecutor& queue);
    static bool HasAcceptedTermsOfService();
    // Takes effect at once, and is undone if the backend refuses.
    void AcceptTermsOfService();

    using Receiver = PrivacyMethods::Receiver;
    void RequestDataDump(const std::string& email, Receiver receiver);
    void RequestDataRemoval();
    void CancelDataRemoval();
    void GetPrivacyRequestStatus(Receiver receiver);
    // The last good answer for this player; null without one.
    const PrivacyResponseModel* LatestDataRequestStatus() const;

private:
    static void SetHasAcceptedTermsOfService(bool accepted);
    void TellBackend();
    // Remembers the answer before it goes on to the receiver, which may be null.
    Receiver Keep(Receiver receiver);
    void UpdateTermsOfServiceState(const OstrelConnector::Settings& settings);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    std::optional<PrivacyMethods> _privacyMethods; // none before `Init`
    std::optional<PrivacyResponseModel> _latestDataRequestStatus;
    int64_t _latestUserId = 0; // whom it is about
    PUBLISH(PrivacyManager, Component)
};

} // namespace ZelCenterTool
