/*
 * Darkens the match and shows a message when the connection to the room stays lost. A change of
 * state only sets a flag and a time; OnUpdate compares that time with the clock and opens the
 * message after the wait. Getting back into the room hides it, and so does the coming result,
 * which also disables the component. Showing and hiding may be requested repeatedly, since
 * m_isVisible filters out the repeats.
 */
#include "matchscreen/widgets/ConnectionLost.h"

#include "effects/screen/CameraEffects.h"
#include "match/popups/PopupManager.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <utility>

REGISTER_COMPONENT(ConnectionLost)

using OstrelRTP::ProcessState;
using OstrelRTP::RtpHost;
using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float Darkness = 0.7f;
constexpr float FadeInTime = 0.3f, FadeOutTime = 0.6f;

} // namespace

void ConnectionLost::OnStart()
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Add(this, &ConnectionLost::OnProcessStateChanged);
    PopupManager::Instance()->OnResultWillShow.Add(this, [this] {
        HideConnectionLost();
        SetEnabled(false); // once the result is here, the room isn't needed
    });
}

void ConnectionLost::OnDisable()
{
    if (RtpHost* host = RtpHost::Instance())
        host->OnProcessStateChanged.Remove(this, &ConnectionLost::OnProcessStateChanged);
}

void ConnectionLost::OnProcessStateChanged(OstrelRTP::RtpLifeCycleHandler& lifeCycle)
{
    const ProcessState state = lifeCycle.GetProcessState();
    if (state == ProcessState::ConnectedToRoom) {
        Debug::Log("Regained connection");
        HideConnectionLost();
        connectionLost = false;
    } else if (state == ProcessState::ReconnectingToRoom) {
        Debug::Log("Connection lost");
        // Only the first report of a loss sets the time, so further ones don't restart the wait:
        // with the default of 5 seconds, a loss at 10 that is reported again at 13 brings the
        // message just after 15.
        if (!std::exchange(connectionLost, true)) m_timeWhenDisconnected = Time::Now();
    }
}

void ConnectionLost::OnUpdate()
{
    if (connectionLost && Time::Now() > m_timeWhenDisconnected + m_timeBeforeShowDisconnect) ShowConnectionLost();
}

void ConnectionLost::ShowConnectionLost()
{
    if (std::exchange(m_isVisible, true)) return;
    PopupManager::Instance()->ShowPopupCamera(true);
    if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(/*fadeIn=*/true, Darkness, FadeInTime);
    CustomActivate(*m_connectionLost, true); // the message; `connectionLost` is the state of the connection
}

void ConnectionLost::HideConnectionLost()
{
    if (!m_isVisible) return;
    Debug::Log("Reconnected");
    if (CameraEffects* effects = CameraEffects::Main())
        effects->DarkenScreen(/*fadeIn=*/false, /*intensity=*/0, FadeOutTime);
    // The popup camera has to stay on while the message fades, so it is switched off in the
    // callback. Until then m_isVisible makes ShowConnectionLost return early; if the connection is
    // lost again, OnUpdate keeps asking and succeeds later.
    CustomActivate(*m_connectionLost, false, /*delay=*/{}, [this] {
        PopupManager::Instance()->ShowPopupCamera(false);
        m_isVisible = false;
    });
}
