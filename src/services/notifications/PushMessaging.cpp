/*
 * Connects the device's push service to the game: tokens go to listeners of `OnTokenUpdated`, and
 * messages go to the connector's receiver. `Initialize` subscribes at once or after a repair, and
 * `ShutDown` unsubscribes at logout or destruction. The last token outlives a shutdown, so that
 * the next set-up can raise it again.
 */
#include "services/notifications/PushMessaging.h"

#include "platform/log/Debug.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"

REGISTER_COMPONENT(PushMessaging)

void PushMessaging::OnStart()
{
    // Created before any set-up, because `OnMessageReceived` uses it without a check.
    _pushReceiver =
        std::make_unique<OstrelConnector::PushServiceReceiver>(KestrinHost::Instance()->ClientPushHandler());
    if (_autoInitialize) Initialize();
    UserMethods::OnLogout().Add(this, &PushMessaging::ShutDown);
}

void PushMessaging::OnDestroy() { ShutDown(); }

void PushMessaging::Initialize()
{
    if (_isInitialized) return Debug::LogWarning("Push messages are set up already");
    using Status = PushService::Status;
    const Status status = PushService::Current().GetStatus();
    if (BuildEnvironment::IsForAmazon() && status == Status::InvalidSetup) return; // no service to repair
    if (status == Status::Available) return SetUp();
    PushService::Current().Repair([self = Ref(*this)] {
        // The repair ends later: by then, the component may be gone or another call may have
        // finished the set-up, and subscribing twice would handle messages twice.
        if (!self || self->_isInitialized) return;
        if (PushService::Current().GetStatus() != PushService::Status::Available)
            return Debug::Log("There are no push messages here: the device's push service can't be repaired");
        self->SetUp();
    });
}

void PushMessaging::SetUp()
{
    PushService& service = PushService::Current();
    if (!pushToken.empty()) OnTokenUpdated(pushToken); // the token came before the last `ShutDown`
    service.OnMessageReceived.Add(this, &PushMessaging::OnMessageReceived);
    service.OnTokenReceived.Add(this, &PushMessaging::OnTokenReceived);
    // Optional; calling an empty `std::function` would throw.
    if (OnInitializationComplete) OnInitializationComplete();
    _isInitialized = true;
}

// The next login sets the push service up again.
void PushMessaging::ShutDown()
{
    // Reads and clears the flag in one step, so that destruction after a logout finds nothing left
    // to remove.
    if (!std::exchange(_isInitialized, false)) return;
    PushService::Current().OnMessageReceived.Remove(this, &PushMessaging::OnMessageReceived);
    PushService::Current().OnTokenReceived.Remove(this, &PushMessaging::OnTokenReceived);
}

void PushMessaging::OnTokenReceived(const std::string& token)
{
    Debug::Log("A token for push messages has come");
    pushToken = token;
    OnTokenUpdated(token);
}

// Logs only the number of values, because the messages are private.
void PushMessaging::OnMessageReceived(const PushMessage& message)
{
    Debug::Log("A push message with " + std::to_string(message.data.size()) + " values has come");
    if (message.data.empty()) return;
    try {
        // An exception from a single message is logged here and doesn't reach the push service
        // that raised the event.
        _pushReceiver->OnPushServiceMessage(message.data);
    } catch (const std::exception& error) {
        Debug::LogException(error);
    }
}
