#pragma once

#include "connector/ClientPushHandler.h"
#include "connector/ObservablePath.h"
#include "platform/objects/Event.h"
#include "platform/objects/Ref.h"

#include <optional>

namespace OstrelConnector {

// Tells its listeners when certain data of the backend may have changed: when a push message names the data, when
// `Notify` is called, and, if there is an interval, that many seconds after the last notification. The owner of the
// handler calls `Tick` every frame.
class ObservableHandler : public Object {
public:
    // In spite of its name, the interval is the longest time without a notification.
    ObservableHandler(ClientPushHandler& pushHandler, ObservablePath prefix,
                      std::optional<float> minimumNotifyIntervalInSec = {});
    ~ObservableHandler() override { Destroy(); }

    // Listeners get the path that has changed, which may be longer than the prefix.
    Event<const ObservablePath&> NotfiyListeners;
    ObservablePath ObservablePathPrefix;

    void Notify() { Notify(ObservablePath(ObservablePathPrefix)); } // a copy, since a listener may change the prefix
    void Notify(const ObservablePath& path);
    void Tick();

    // While paused, the handler doesn't notify by itself when the interval has passed; the time counts all the same.
    void Pause() { m_paused = true; }
    void Unpause() { m_paused = false; }
    // Stops all notifications.
    void Stop() { m_stopped = true; }
    void Resume() { m_stopped = false; }
    // Stops all notifications for good.
    void Destroy();

    void OnClientPushNotify(const NotifyObservableMessage& message);

protected:
    // Whether the last notification is still being handled. Until then, the interval causes no other.
    virtual bool IsBusy() const { return false; }

private:
    const Ref<ClientPushHandler> m_pushHandler;
    const ClientPushHandler::ListenerId m_listener;
    const std::optional<float> m_minimumNotifyIntervalInSec;
    bool m_paused = false;
    bool m_stopped = false;
    bool m_destroyed = false;
    float m_timeSinceLastNotify = 0; // seconds
};

} // namespace OstrelConnector
