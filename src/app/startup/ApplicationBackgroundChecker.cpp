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
    KestrinHost::Instance()->QueueExecutor().SessionForgottenEvent.Add(this, [this] { m_isForgotten = true; });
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
    if (m_isForgotten && !IsInMatch()) Restart();
    NoticeSleep();
}

// A machine that sleeps stops the game without taking its focus: only the wall clock goes on.
void ApplicationBackgroundChecker::NoticeSleep()
{
    constexpr int64_t Nap = 5'000;

    const int64_t start = Time::UtcNow() - Time::Milliseconds();
    if (!m_start) m_start = start;
    const int64_t absence = start - *m_start;
    if (IsLong(absence)) return Restart();
    if (std::abs(absence) < Nap) return;
    m_start = start;
    if (UserMethods::LoggedIn())
        CommonMethods::ReadClientSettings(); // the server's time has gone on without the game's
}

bool ApplicationBackgroundChecker::IsLong(int64_t absence) const
{
    constexpr int64_t Minute = 60'000;
    return absence > m_minutesInBackground * Minute;
}

void ApplicationBackgroundChecker::Restart()
{
    // Resets both ways to notice an absence, so that one absence causes one restart.
    m_start.reset();
    if (m_putInBackgorund) m_putInBackgorund = Time::UtcNow();
    m_isForgotten = false;
    RtpHost::Instance()->AbortActiveLifeCycleHandler(); // so that no opponent waits for this player
    UserMethods::LogOut(false);
    GameConfigMethods::ForgetReceived();
    ZelCenterTool::ZelCenter::Close(); // it outlives the scenes
    Scenes::Load(m_splashScene);
    KestrinHost::Instance()->ReInit();
}
