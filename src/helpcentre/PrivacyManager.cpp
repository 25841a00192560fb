#include "helpcentre/PrivacyManager.h"

#include "connector/QueueExecutor.h"
#include "connector/Settings.h"
#include "connector/Utils.h"
#include "platform/files/Preferences.h"

REGISTER_COMPONENT(ZelCenterTool::PrivacyManager)

using namespace OstrelConnector;

namespace ZelCenterTool {

namespace {

// Of the preference and of the backend's setting.
constexpr std::string_view HasAcceptedTermsSettingsKey = "HasAcceptedTerms";
constexpr float TellAgainAfter = 5; // seconds
constexpr bool PlayerWaits = true;  // for the answer: after three tries there is none

} // namespace

void PrivacyManager::Init(QueueExecutor& queue)
{
    _queueExecutor = &queue;
    queue.ListenToRequests<RequestSettings>(
        [manager = Ref<PrivacyManager>(this)](std::type_index, const std::shared_ptr<Response>& reply) {
            if (manager) manager->UpdateTermsOfServiceState(dynamic_cast<const Settings&>(*reply));
        });
}

bool PrivacyManager::HasAcceptedTermsOfService()
{
    return Preferences::Current().Get(HasAcceptedTermsSettingsKey, 0) == 1;
}

void PrivacyManager::SetHasAcceptedTermsOfService(bool accepted)
{
    Preferences::Current().Set(HasAcceptedTermsSettingsKey, accepted ? 1 : 0);
    Preferences::Current().Save();
}

void PrivacyManager::UpdateTermsOfServiceState(const Settings& settings)
{
    if (const Settings::SettingProperty* accepted = settings.GetProperty(HasAcceptedTermsSettingsKey))
        SetHasAcceptedTermsOfService(accepted->ToBool());
    if (!HasAcceptedTermsOfService()) OnTermsOfServiceNeedsAccepting();
}

void PrivacyManager::AcceptTermsOfService()
{
    SetHasAcceptedTermsOfService(true);
    TellBackend();
}

void PrivacyManager::TellBackend()
{
    const auto receive = [manager = Ref<PrivacyManager>(this)](const auto&, const std::shared_ptr<Error>& error) {
        if (!error || Utils::IsRefusalOfPlayer(error)) return SetHasAcceptedTermsOfService(!error);
        const auto* failure = dynamic_cast<const ConnectorError*>(error.get());
        const bool hasPlayerGone = failure && failure->Reason == ConnectorErrorReason::ConnectionLost;
        if (manager && !hasPlayerGone) manager->CallLater(TellAgainAfter, [manager] { manager->TellBackend(); });
    };
    _queueExecutor->QueueRequest(AcceptTermsRequest(), receive);
}

void PrivacyManager::RequestDataDump(const std::string& email, Receiver receiver)
{
    RequestDataDumpRequest request;
    request.email = email;
    Ask(std::move(request), std::move(receiver));
}

void PrivacyManager::RequestDataRemoval() { Ask(RequestDataRemovalRequest(), nullptr); }
void PrivacyManager::CancelDataRemoval() { Ask(CancelDataRemovalRequest(), nullptr); }
void PrivacyManager::GetPrivacyRequestStatus(Receiver receiver)
{
    Ask(GetPrivacyRequestStatusRequest(), std::move(receiver));
}

template <class TRequest>
void PrivacyManager::Ask(TRequest request, Receiver receiver)
{
    if (!_queueExecutor) return;
    _queueExecutor->QueueRequest(
        std::move(request),
        [manager = Ref<PrivacyManager>(this), receiver = std::move(receiver)](const Answer& answer, const auto&) {
            if (manager && answer) {
                manager->_latestDataRequestStatus = answer;
                manager->_latestUserId = manager->_queueExecutor->UserId;
            }
            if (receiver) receiver(answer);
        },
        PlayerWaits);
}

PrivacyManager::Answer PrivacyManager::GetLatestDataRequestStatus() const
{
    return _queueExecutor && _queueExecutor->UserId == _latestUserId ? _latestDataRequestStatus : nullptr;
}

} // namespace ZelCenterTool
