#pragma once

#include "connector/PushServiceReceiver.h"
#include "platform/device/PushService.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>
#include <string>

// Sets up the device's push service, and passes the backend's push messages to the connector.
class PushMessaging : public Component {
public:
    std::function<void()> OnInitializationComplete;
    Event<const std::string&> OnTokenUpdated; // the device's push token; raised again at each set-up

    // Sets the service up. If the device's service doesn't work, tries to repair it first.
    void Initialize();

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void SetUp();
    void ShutDown();
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const PushMessage& message);

    bool _autoInitialize = false; // calls `Initialize` at the start, without waiting for a login
    bool _isInitialized = false;
    std::unique_ptr<OstrelConnector::PushServiceReceiver> _pushReceiver;
    std::string pushToken;
    PUBLISH(PushMessaging, Component, _autoInitialize)
};
