/*
 * Defaults shared by the states: a return from the background fails the life cycle, while going
 * there changes nothing, and log lines start with the concrete state's class name.
 */
#include "realtime/states/State.h"

#include "platform/log/Debug.h"
#include "realtime/states/StateContext.h"
#include "realtime/states/SxErrorState.h"

namespace OstrelRTP {

void State::OnPauseChanged(StateContext& context, bool paused)
{
    if (paused) return;
    context.SetCurrentState<SxErrorState>(StateErrorType::ApplicationPaused, "application returned from paused");
}

void State::Log(const std::string& text) const { Debug::Log(std::string(GetClassName()) + " -> " + text); }
void State::LogWarning(const std::string& text) const
{
    Debug::LogWarning(std::string(GetClassName()) + " -> " + text);
}

} // namespace OstrelRTP
