#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <cstdint>
#include <string>

class PushMessaging;

// Reminds players while the game is in the background: schedules notifications when the player leaves it, and cancels
// them when the player returns. None is shown between 23:00 and 7:00.
class NotificationScheduler : public Singleton<NotificationScheduler> {
public:
    // Raised when the player leaves the game: listeners schedule their notifications now.
    Event<> notificationEvent;

    static bool GetHasEnabledNotifications();
    static void SetHasEnabledNotifications(); // to true, for good
    static void RegisterForNotifications();   // only enables notifications

    static void CancelAllLocalNotifications();
    // For the last two parameters of `ScheduleLocalNotification`.
    static constexpr bool Vibrate = true;
    static constexpr bool NoSound = false;
    // `fireTime` is in Unix milliseconds. Within the quiet hours, the notification waits for their end.
    static void ScheduleLocalNotification(int64_t fireTime, const std::string& title, const std::string& body,
                                          bool vibrate, bool sound);
    // Returns the end of the quiet hours for a time within them, and any other time unchanged. Both are local times.
    static int64_t GetDontDisturbModifiedTime(int64_t localTime);
    // Called when the player has opened the game from a notification. `data` is its text.
    static void OnNotificationReceived(const std::string& data);

protected:
    void OnWake() override;
    void OnStart() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    void OnLogin();
    void OnLogout();
    void OnTokenUpdated(const std::string& token);
    void ScheduleNotifications();

    Ref<PushMessaging> m_pushMessaging;
    std::string m_tokenBeingSent; // empty unless the backend has yet to answer
    PUBLISH(NotificationScheduler, Singleton<NotificationScheduler>, m_pushMessaging)
};
