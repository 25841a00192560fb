#include "app/startup/ApplicationBackgroundChecker.h"

#include "platform/objects/Scenes.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(ApplicationBackgroundChecker)

void ApplicationBackgroundChecker::OnFocus(bool hasFocus)
{
    constexpr int64_t Minute = 60'000;

    const int64_t now = Time::UtcNow();
    if (!hasFocus) {
        m_putInBackgorund = now;
        return;
    }
    if (!m_putInBackgorund || now <= *m_putInBackgorund + m_minutesInBackground * Minute) return;
    UserMethods::LogOut(false);
    GameConfigMethods::ForgetReceived();
    Scenes::Load(m_splashScene);
    KestrinHost::Instance()->ReInit();
}
