#pragma once

#include "connector/PrivacyRequests.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <functional>
#include <memory>
#include <string>

namespace OstrelConnector {
class QueueExecutor;
struct Settings;
} // namespace OstrelConnector

namespace ZelCenterTool {

// Knows whether the player has accepted the terms of service, where the backend's word counts, and asks the backend for
// what players may do with their data.
class PrivacyManager : public Component {
public:
    // After every reply with the backend's settings, as long as they aren't accepted.
    Event<> OnTermsOfServiceNeedsAccepting;

    void Init(OstrelConnector::QueueExecutor& queue);
    static bool HasAcceptedTermsOfService();
    // Counts at once; a refusal of the backend takes it back.
    void AcceptTermsOfService();

    // Null when the backend refuses or can't be reached.
    using Answer = std::shared_ptr<OstrelConnector::PrivacyResponse>;
    using Receiver = std::function<void(const Answer&)>;
    void RequestDataDump(const std::string& email, Receiver receiver);
    void RequestDataRemoval();
    void CancelDataRemoval();
    void GetPrivacyRequestStatus(Receiver receiver);
    // What came last for this player; null without it.
    Answer GetLatestDataRequestStatus() const;

private:
    static void SetHasAcceptedTermsOfService(bool accepted);
    void TellBackend();
    template <class TRequest>
    void Ask(TRequest request, Receiver receiver);
    void UpdateTermsOfServiceState(const OstrelConnector::Settings& settings);

    OstrelConnector::QueueExecutor* _queueExecutor = nullptr;
    Answer _latestDataRequestStatus;
    int64_t _latestUserId = 0; // whom it is about
    PUBLISH(PrivacyManager, Component)
};

} // namespace ZelCenterTool
