#pragma once

#include "realtime/connection/Message.h"
#include "realtime/connection/MessageHandler.h"
#include "realtime/states/ProcessState.h"

#include <string>
#include <string_view>

namespace OstrelRTP {

class StateContext;

// One step of a life cycle. A state ends by giving the context the next one, also if its server is silent for too long.
class State {
public:
    virtual ~State() = default;

    virtual void EnterState(StateContext& context) = 0;
    virtual ProcessState GetProcessState() const = 0; // how far the life cycle has come, for the rest of the game
    virtual void OnConnectionReceivedMessage(StateContext& context, const Message& message) {}
    virtual void OnConnectionStateChange(StateContext& context, ConnectionState connectionState) {}
    // Called when the application goes to the background, or returns. By default, the life cycle fails at the return.
    virtual void OnPauseChanged(StateContext& context, bool paused);

    // The configuration of time-outs refers to states by this name. Also used in the log.
    virtual std::string_view GetClassName() const = 0;

protected:
    void Log(const std::string& text) const;
    void LogWarning(const std::string& text) const;
};

} // namespace OstrelRTP
