/*
 * Keeps the acceptance of the terms in the preferences and passes requests about the player's data
 * on to the backend. `Init` must come first, as it supplies the queue and starts listening for
 * settings. Each settings reply can overwrite the stored acceptance, while an acceptance by the
 * player is stored first and then sent until it is settled. Successful answers to the other
 * requests are stored with the player's id, so that they aren't shown to another player.
 */
#include "helpcentre/PrivacyManager.h"

#include "connector/QueueExecutor.h"
#include "connector/Settings.h"
#include "connector/Utils.h"
#include "platform/files/Preferences.h"

REGISTER_COMPONENT(ZelCenterTool::PrivacyManager)

using namespace OstrelConnector;

namespace ZelCenterTool {

namespace {

// The name of both the preference and the backend's setting.
constexpr std::string_view HasAcceptedTermsSettingsKey = "HasAcceptedTerms";
constexpr float RetryDelay = 5; // seconds

} // namespace

void PrivacyManager::Init(QueueExecutor& queue)
{
    _queueExecutor = &queue;
    _privacyMethods.emplace(queue);
    // The reference is tested when a reply arrives, so a reply that finds no manager is ignored.
    queue.ListenToRequests<RequestSettings>(
        [manager = Ref<PrivacyManager>(this)](std::type_index, const std::shared_ptr<Response>& reply) {
            if (manager) manager->UpdateTermsOfServiceState(dynamic_cast<const Settings&>(*reply));
        });
}

bool PrivacyManager::HasAcceptedTermsOfService()
{
    // A preference that was never set reads as 0, so a new player hasn't accepted.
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
    // If the reply lacks the setting, the device's own value decides. If the device has 1 and the
    // backend says false, 0 is stored and the event is raised.
    if (!HasAcceptedTermsOfService()) OnTermsOfServiceNeedsAccepting();
}

void PrivacyManager::AcceptTermsOfService()
{
    // Stored before the request is sent, so that the player needn't wait for the answer.
    SetHasAcceptedTermsOfService(true);
    SendAcceptance();
}

void PrivacyManager::SendAcceptance()
{
    _privacyMethods->AcceptTermsOfService([manager = Ref<PrivacyManager>(this)](const PrivacyResponseModel& answer) {
        // Success stores true again, which also restores it if a settings reply has cleared it in
        // the meantime. This needs no manager, since the setter is static.
        const std::shared_ptr<Error>& error = answer.GetError();
        // Undoes the acceptance if the backend has rejected the player's account.
        if (!error || Utils::IsRefusalOfPlayer(error)) return SetHasAcceptedTermsOfService(!error);
        // This request has no limit of retries, so `ConnectionLost` can only mean that another player has logged in.
        const auto* failure = dynamic_cast<const ConnectorError*>(error.get());
        const bool hasPlayerChanged = failure && failure->Reason == ConnectorErrorReason::ConnectionLost;
        // Other errors lead to a new attempt after the delay. After a change of player there is
        // none, since it would accept the terms in the new player's name.
        if (manager && !hasPlayerChanged) manager->CallLater(RetryDelay, [manager] { manager->SendAcceptance(); });
    });
}

void PrivacyManager::RequestDataDump(const std::string& email, Receiver receiver)
{
    if (_privacyMethods) _privacyMethods->RequestDataDump(email, StoreAnswerThen(std::move(receiver)));
}

void PrivacyManager::RequestDataRemoval()
{
    if (_privacyMethods) _privacyMethods->RequestDataRemoval(StoreAnswerThen(nullptr));
}

void PrivacyManager::CancelDataRemoval()
{
    if (_privacyMethods) _privacyMethods->CancelDataRemoval(StoreAnswerThen(nullptr));
}

void PrivacyManager::GetPrivacyRequestStatus(Receiver receiver)
{
    if (_privacyMethods) _privacyMethods->GetPrivacyRequestStatus(StoreAnswerThen(std::move(receiver)));
}

PrivacyManager::Receiver PrivacyManager::StoreAnswerThen(Receiver receiver)
{
    return [manager = Ref<PrivacyManager>(this), receiver = std::move(receiver)](const PrivacyResponseModel& answer) {
        // A failed answer leaves the latest successful one in place, but still reaches the
        // receiver.
        if (manager && answer.Success()) {
            manager->_latestDataRequestStatus = answer;
            manager->_latestUserId = manager->_queueExecutor->UserId;
        }
        if (receiver) receiver(answer);
    };
}

const PrivacyResponseModel* PrivacyManager::LatestDataRequestStatus() const
{
    // An answer stored for player 7 is withheld while player 8 is logged in. The first test also
    // keeps the queue from being read before `Init`, when it is null.
    const bool isForCurrentPlayer = _latestDataRequestStatus && _queueExecutor->UserId == _latestUserId;
    return isForCurrentPlayer ? &*_latestDataRequestStatus : nullptr;
}

} // namespace ZelCenterTool
