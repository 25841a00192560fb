#pragma once

#include "realtime/connection/Message.h"
#include "realtime/connection/MessageHandler.h"
#include "realtime/states/ProcessState.h"

#include <string>
#include <string_view>

namespace OstrelRTP {

class StateContext;

// One step of a life cycle. It moves on by giving the context another state, at the latest when its server stays silent
// for too long.
class State {
public:
    virtual ~State() = default;

    virtual void EnterState(StateContext& context) = 0;
    virtual ProcessState GetProcessState() const = 0;
    virtual void OnConnectionReceivedMessage(StateContext& context, const Message& message) {}
    virtual void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) {}
    // The application goes to the background or returns.
    virtual void OnPauseChanged(StateContext& context, bool paused);

    // The key of its configuration, also part of messages.
    virtual std::string_view GetClassName() const = 0;

protected:
    void Log(const std::string& text) const;
    void LogWarning(const std::string& text) const;
};

} // namespace OstrelRTP
