#include "app/startup/ApplicationBackgroundChecker.h"

#include "helpcentre/ZelCenter.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/KestrinHost.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <cstdlib>

REGISTER_COMPONENT(ApplicationBackgroundChecker)

using OstrelRTP::ProcessState;
using OstrelRTP::RtpHost;

namespace {

constexpr std::string_view MatchScene = "Board";

bool IsInMatch()
{
    const auto& match = RtpHost::Instance()->GetActiveLifeCycleHandler();
    return Scenes::GetCurrent() == MatchScene || (match && match->GetProcessState() == ProcessState::ConnectedToRoom);
}

} // namespace

void ApplicationBackgroundChecker::OnStart()
{
    // The event says that the backend no longer knows who is logged in.
    KestrinHost::Instance()->QueueExecutor().SessionForgottenEvent.Add(this, [this] { m_isSessionForgotten = true; });
}

void ApplicationBackgroundChecker::OnFocus(bool hasFocus)
{
    if (!hasFocus)
        m_putInBackgorund = Time::UtcNow();
    else if (m_putInBackgorund && IsLong(Time::UtcNow() - *m_putInBackgorund))
        Restart();
}

void ApplicationBackgroundChecker::OnUpdate()
{
    if (m_isSessionForgotten && !IsInMatch()) Restart();
    DetectSleep();
}

// A machine that goes to sleep stops the game, but doesn't take its focus. Only the wall clock goes on.
void ApplicationBackgroundChecker::DetectSleep()
{
    constexpr int64_t ShortestSleep = 5'000; // milliseconds; less is only a slow frame or a corrected clock

    const int64_t clockOffset = Time::UtcNow() - Time::Milliseconds(); // grows during a sleep
    if (!m_clockOffset) m_clockOffset = clockOffset;
    const int64_t absence = clockOffset - *m_clockOffset;
    if (IsLong(absence)) return Restart();
    if (std::abs(absence) < ShortestSleep) return;
    m_clockOffset = clockOffset;
    if (UserMethods::LoggedIn())
        CommonMethods::ReadClientSettings(); // the settings bring the server's time, which has gone on during the sleep
}

bool ApplicationBackgroundChecker::IsLong(int64_t absence) const
{
    constexpr int64_t Minute = 60'000; // milliseconds
    return absence > m_minutesInBackground * Minute;
}

void ApplicationBackgroundChecker::Restart()
{
    // `OnFocus` and `DetectSleep` may both notice the same absence, which must cause only one restart: both measure
    // from now on.
    m_clockOffset.reset();
    if (m_putInBackgorund) m_putInBackgorund = Time::UtcNow();
    m_isSessionForgotten = false;
    RtpHost::Instance()->AbortActiveLifeCycleHandler(); // so that no opponent waits for this player
    UserMethods::LogOut(/*clearCache=*/false);
    GameConfigMethods::ForgetReceived(); // the splash waits for new settings
    ZelCenterTool::ZelCenter::Close();   // would otherwise stay open in the next scene
    Scenes::Load(m_splashScene);
    KestrinHost::Instance()->ReInit(); // logs in again
}
