/*
 * Puts a limit and a timer around each try of a state. EnterState begins the try and schedules
 * OnTimeout, which enters the state anew and so leads back here until no try is left. The counts
 * lie in the StateContext, because each try has its own state object.
 */
#include "realtime/states/TimeoutState.h"

#include "connector/Request.h"
#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"
#include "realtime/states/TimeoutContext.h"

#include <string>

namespace OstrelRTP {

void TimeoutState::EnterState(StateContext& context)
{
    TimeoutContext& timeout = GetTimeoutContext(context);
    // With maxTries 2 and no reset, the third entry ends here without beginning a try.
    if (!timeout.HasTriesLeft()) return OnMaxTriesReached(context);
    EnterStateWithTimeout(context);
    // Going on would tie this object's timer to the other state, and count a try that needs no
    // time-out.
    if (context.GetCurrentState().get() != this) return; // the try has entered another state
    // Read before AddTry, so the formula sees only earlier tries: 0 for the first.
    const float seconds = timeout.GetCurrentTimeoutTimeInSec();
    Log("Enter state with timeout: " + OstrelConnector::InvariantText(seconds) + "sec");
    context.Schedule([this](StateContext& current) { OnTimeout(current); }, seconds);
    timeout.AddTry();
}

void TimeoutState::OnMaxTriesReached(StateContext& context)
{
    context.CloseCurrentConnection();
    SetCurrentStateToTimeoutError(context);
}

void TimeoutState::ResetTimeout(StateContext& context) const { GetTimeoutContext(context).Reset(); }

void TimeoutState::SetCurrentStateToTimeoutError(StateContext& context) const
{
    TimeoutContext& timeout = GetTimeoutContext(context);
    const std::string tries = std::to_string(timeout.GetCurrentTries());
    const std::string seconds = OstrelConnector::InvariantText(timeout.GetCurrentTimeoutTimeInSec());
    context.SetCurrentState<SxErrorState>(StateErrorType::StateTimeout, std::string(GetClassName()) +
                                                                            " got timeout error after " + tries +
                                                                            " tries (" + seconds + "sec at last try)");
}

TimeoutContext& TimeoutState::GetTimeoutContext(StateContext& context) const
{
    return context.GetTimeoutContext(GetClassName(), GetDefaultTimeoutConfiguration());
}

} // namespace OstrelRTP
