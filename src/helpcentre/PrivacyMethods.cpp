/*
 * Builds a request for each call and puts it into the backend's queue. All calls go through
 * `Queue`, which joins the response and the error into one model, so that a receiver has a single
 * argument to check. Only the acceptance of the terms is sent without a limit of retries; the
 * others can end in an error sooner.
 */
#include "helpcentre/PrivacyMethods.h"

#include "connector/QueueExecutor.h"

using namespace OstrelConnector;

namespace ZelCenterTool {

void PrivacyMethods::RequestDataDump(const std::string& email, Receiver receiver)
{
    RequestDataDumpRequest request;
    request.email = email;
    Queue(std::move(request), std::move(receiver));
}

void PrivacyMethods::RequestDataRemoval(Receiver receiver) { Queue(RequestDataRemovalRequest(), std::move(receiver)); }

void PrivacyMethods::CancelDataRemoval(Receiver receiver) { Queue(CancelDataRemovalRequest(), std::move(receiver)); }

void PrivacyMethods::GetPrivacyRequestStatus(Receiver receiver)
{
    Queue(GetPrivacyRequestStatusRequest(), std::move(receiver));
}

void PrivacyMethods::AcceptTermsOfService(Receiver receiver)
{
    Queue(AcceptTermsRequest(), std::move(receiver), Retries::UntilAnswered);
}

template <class TRequest>
void PrivacyMethods::Queue(TRequest request, Receiver receiver, Retries retries)
{
    const bool limitedRetries = retries == Retries::ThreeTimes;
    _queueExecutor.QueueRequest(
        std::move(request),
        [receiver = std::move(receiver)](const std::shared_ptr<PrivacyResponse>& response,
                                         const std::shared_ptr<Error>& error) {
            // The receiver is called without a test, so it must not be empty: an empty
            // `std::function` would throw.
            receiver(PrivacyResponseModel(response, error));
        },
        limitedRetries);
}

} // namespace ZelCenterTool
