#include "app/startup/ApplicationBackgroundChecker.h"

#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(ApplicationBackgroundChecker)

void ApplicationBackgroundChecker::OnFocus(bool hasFocus)
{
    if (hasFocus)
        RestartIfAwaySince(m_putInBackgorund);
    else
        m_putInBackgorund = Time::UtcNow();
}

// A machine that sleeps stops the game without taking its focus.
void ApplicationBackgroundChecker::OnUpdate()
{
    RestartIfAwaySince(m_lastFrame);
    m_lastFrame = Time::UtcNow();
}

void ApplicationBackgroundChecker::RestartIfAwaySince(std::optional<int64_t> time)
{
    constexpr int64_t Minute = 60'000;

    if (!time || Time::UtcNow() <= *time + m_minutesInBackground * Minute) return;
    m_lastFrame = m_putInBackgorund = Time::UtcNow();
    UserMethods::LogOut(false);
    GameConfigMethods::ForgetReceived();
    Scenes::Load(m_splashScene);
    KestrinHost::Instance()->ReInit();
}
