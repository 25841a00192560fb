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

// Receives messages from the backend, even while the game is in the background. Events are raised on the main thread.
class PushService : public DeviceService<PushService> {
public:
    // The numbers are the service's own. `Unavailable` stands for any reason but an invalid set-up.
    enum class Status { Available = 0, InvalidSetup = 2, Unavailable = 7 };

    Event<const std::string&> OnTokenReceived; // the token by which the backend reaches this device
    Event<const PushMessage&> OnMessageReceived;

    virtual Status GetStatus() { return Status::Unavailable; }
    // Tries to make the service available. `whenDone` is called whether that has worked or not.
    virtual void Repair(std::function<void()> whenDone) { whenDone(); }
};
