#pragma once

#include "helpcentre/PrivacyResponseModel.h"

#include <functional>
#include <string>

namespace OstrelConnector {
class QueueExecutor;
} // namespace OstrelConnector

namespace ZelCenterTool {

// What the backend can be asked about the player's data. The answers come in the order of the questions.
class PrivacyMethods {
public:
    using Receiver = std::function<void(const PrivacyResponseModel&)>;

    explicit PrivacyMethods(OstrelConnector::QueueExecutor& queue) : _queueExecutor(queue) {}

    void RequestDataDump(const std::string& email, Receiver receiver);
    void RequestDataRemoval(Receiver receiver);
    void CancelDataRemoval(Receiver receiver);
    void GetPrivacyRequestStatus(Receiver receiver);
    void AcceptTermsOfService(Receiver receiver);

private:
    template <class TRequest>
    void Queue(TRequest request, Receiver receiver, bool playerWaits = true);

    OstrelConnector::QueueExecutor& _queueExecutor;
};

} // namespace ZelCenterTool
