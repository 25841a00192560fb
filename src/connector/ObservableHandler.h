#pragma once

#include "connector/ClientPushHandler.h"
#include "connector/ObservablePath.h"
#include "platform/objects/Event.h"
#include "platform/objects/Ref.h"

#include <optional>

namespace OstrelConnector {

// Watches data of the backend. Tells its listeners that it may have changed: when a push message names it, when
// `Notify` is called, and, with an interval, when that many seconds have passed since the last time. Its owner calls
// `Tick` every frame.
class ObservableHandler : public Object {
public:
    ObservableHandler(ClientPushHandler& pushHandler, ObservablePath prefix,
                      std::optional<float> minimumNotifyIntervalInSec = {});
    ~ObservableHandler() override { Destroy(); }

    // They hear the path that has changed, which may be longer than the prefix.
    Event<const ObservablePath&> NotfiyListeners;
    ObservablePath ObservablePathPrefix;

    void Notify() { Notify(ObservablePath(ObservablePathPrefix)); }
    void Notify(const ObservablePath& path);
    void Tick();

    // Stops only the interval's notifications, while its time goes on.
    void Pause() { m_paused = true; }
    void Unpause() { m_paused = false; }
    // Stops all notifications.
    void Stop() { m_stopped = true; }
    void Resume() { m_stopped = false; }
    // Ends it for good.
    void Destroy();

    void OnClientPushNotify(const NotifyObservableMessage& message);

protected:
    // Whether the last notification is still being handled. The interval waits for that.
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
