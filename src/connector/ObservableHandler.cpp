#include "connector/ObservableHandler.h"

#include "platform/log/Debug.h"
#include "platform/objects/Time.h"

namespace OstrelConnector {

ObservableHandler::ObservableHandler(ClientPushHandler& pushHandler, ObservablePath prefix,
                                     std::optional<float> minimumNotifyIntervalInSec)
    : ObservablePathPrefix(std::move(prefix)),
      m_pushHandler(&pushHandler),
      m_listener(pushHandler.RegisterListener<NotifyObservableMessage>(
          [this](const NotifyObservableMessage& message) { OnClientPushNotify(message); })),
      m_minimumNotifyIntervalInSec(minimumNotifyIntervalInSec)
{
}

void ObservableHandler::Destroy()
{
    if (!std::exchange(m_destroyed, true) && m_pushHandler) m_pushHandler->DeregisterListener(m_listener);
}

void ObservableHandler::OnClientPushNotify(const NotifyObservableMessage& message)
{
    const ObservablePath path = ObservablePath::Parse(message.ObservablePathAsString);
    if (!path.BeginsWith(ObservablePathPrefix)) return;
    Debug::Log("notifyObservableRequestMessage=" + message.ToString() + " notifies " + ObservablePathPrefix.ToString());
    Notify(path);
}

void ObservableHandler::Notify(const ObservablePath& path)
{
    if (m_stopped || m_destroyed) return;
    m_timeSinceLastNotify = 0;
    NotfiyListeners(path);
}

// In spite of its name, the interval is the longest time without a notification.
void ObservableHandler::Tick()
{
    if (!m_minimumNotifyIntervalInSec) return;
    m_timeSinceLastNotify += static_cast<float>(Time::Delta());
    if (m_timeSinceLastNotify > *m_minimumNotifyIntervalInSec && !m_paused && !IsBusy()) Notify();
}

} // namespace OstrelConnector
