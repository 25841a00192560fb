#pragma once

#include "helpcentre/PrivacyMethods.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <optional>

namespace OstrelConnector {
struct Settings;
} // namespace OstrelConnector

namespace ZelCenterTool {

// Knows whether the player has accepted the terms of service, and sends the player's requests about their data to the
// backend. Device and backend both store whether the terms are accepted. If they differ, the backend is right.
class PrivacyManager : public Component {
public:
    // Raised after every reply with the backend's settings, as long as the terms aren't accepted.
    Event<> OnTermsOfServiceNeedsAccepting;

    void Init(OstrelConnector::QueueExecutor& queue);
    static bool HasAcceptedTermsOfService();
    // The terms count as accepted at once. That is undone if the backend has rejected the player's account.
    void AcceptTermsOfService();

    using Receiver = PrivacyMethods::Receiver;
    void RequestDataDump(const std::string& email, Receiver receiver);
    void RequestDataRemoval();
    void CancelDataRemoval();
    void GetPrivacyRequestStatus(Receiver receiver);
    // Returns the latest successful answer for the current player, or null if there is none.
    const PrivacyResponseModel* LatestDataRequestStatus() const;

private:
    static void SetHasAcceptedTermsOfService(bool accepted);
    // Tells the backend that the terms are accepted, and tries again until it has answered.
    void SendAcceptance();
    // Returns a receiver that stores a successful answer, then passes every answer on to `receiver`, which may be null.
    Receiver StoreAnswerThen(Receiver receiver);
    void UpdateTermsOfServiceState(const OstrelConnector::Settings& settings);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    std::optional<PrivacyMethods> _privacyMethods; // empty before `Init`
    std::optional<PrivacyResponseModel> _latestDataRequestStatus;
    int64_t _latestUserId = 0; // the player whom `_latestDataRequestStatus` is about
    PUBLISH(PrivacyManager, Component)
};

} // namespace ZelCenterTool
