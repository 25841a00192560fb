#include "app/startup/ApplicationBackgroundChecker.h"

#include "helpcentre/ZelCenter.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <utility>

REGISTER_COMPONENT(ApplicationBackgroundChecker)

void ApplicationBackgroundChecker::OnFocus(bool hasFocus)
{
    if (!hasFocus)
        m_putInBackgorund = Time::UtcNow();
    else if (m_putInBackgorund)
        RestartAfter(Time::UtcNow() - *m_putInBackgorund);
}

// A machine that sleeps stops the game without taking its focus: only the wall clock goes on.
void ApplicationBackgroundChecker::OnUpdate()
{
    const int64_t start = Time::UtcNow() - Time::Milliseconds();
    RestartAfter(start - std::exchange(m_start, start).value_or(start));
}

void ApplicationBackgroundChecker::RestartAfter(int64_t absence)
{
    constexpr int64_t Minute = 60'000;

    if (absence <= m_minutesInBackground * Minute) return;
    // One absence, one restart: both ways to notice it begin anew.
    m_start.reset();
    if (m_putInBackgorund) m_putInBackgorund = Time::UtcNow();
    OstrelRTP::RtpHost::Instance()->AbortActiveLifeCycleHandler(); // nobody need wait for this player
    UserMethods::LogOut(false);
    GameConfigMethods::ForgetReceived();
    ZelCenterTool::ZelCenter::Close(); // it outlives the scenes
    Scenes::Load(m_splashScene);
    KestrinHost::Instance()->ReInit();
}
