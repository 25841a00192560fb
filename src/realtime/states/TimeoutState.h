#pragma once

#include "realtime/connection/RtpConfiguration.h"
#include "realtime/states/State.h"

namespace OstrelRTP {

class TimeoutContext;

// A state that is tried again when it takes too long. The tries of all states of one class are counted together in a
// life cycle.
class TimeoutState : public State {
public:
    void EnterState(StateContext& context) final;

    virtual TimeoutConfiguration GetDefaultTimeoutConfiguration() const = 0;
    // Called when a try has taken too long: enters the state anew, for the next try.
    virtual void OnTimeout(StateContext& context) = 0;
    // Called in place of a try when none is left. By default, the life cycle fails.
    virtual void OnMaxTriesReached(StateContext& context);
    virtual void EnterStateWithTimeout(StateContext& context) = 0; // begins a try

protected:
    // The next try of this class counts as the first again.
    void ResetTimeout(StateContext& context) const;
    void SetCurrentStateToTimeoutError(StateContext& context) const;

private:
    TimeoutContext& GetTimeoutContext(StateContext& context) const;
};

} // namespace OstrelRTP
