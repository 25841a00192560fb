/*
 * Applies both flags once, at start; a false second flag makes no call.
 */
#include "app/startup/ApplicationSettings.h"

#include "platform/window/Window.h"

REGISTER_COMPONENT(ApplicationSettings)

void ApplicationSettings::OnStart()
{
    Window::SetRunsInBackground(m_runInBackground);
    if (m_displayTimeOutNeverSleep) Window::KeepScreenOn();
}
