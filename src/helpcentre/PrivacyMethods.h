#pragma once

#include "helpcentre/PrivacyResponseModel.h"

#include <functional>
#include <string>

namespace OstrelConnector {
class QueueExecutor;
} // namespace OstrelConnector

namespace ZelCenterTool {

// Sends requests about the player's data to the backend, which answers them in the order in which they were sent.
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
    enum class Retries { ThreeTimes, UntilAnswered };
    template <class TRequest>
    void Queue(TRequest request, Receiver receiver, Retries retries = Retries::ThreeTimes);

    OstrelConnector::QueueExecutor& _queueExecutor;
};

} // namespace ZelCenterTool
