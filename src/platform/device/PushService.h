#pragma once

#include "platform/device/DeviceService.h"
#include "platform/objects/Event.h"

#include <functional>
#include <map>
#include <string>

struct PushMessage {
    std::string title, body, from; // may be empty
    std::map<std::string, std::string> data;
};

// Brings messages from the backend to a device, also while the game sleeps. Events come on the main thread.
class PushService : public DeviceService<PushService> {
public:
    enum class Status { Available = 0, InvalidSetup = 2, Unavailable = 7 };

    Event<const std::string&> OnTokenReceived; // by which the backend reaches this device
    Event<const PushMessage&> OnMessageReceived;

    virtual Status GetStatus() { return Status::Unavailable; }
    // Tries to bring the service into order. It may help, or not.
    virtual void Repair(std::function<void()> whenDone) { whenDone(); }
};
