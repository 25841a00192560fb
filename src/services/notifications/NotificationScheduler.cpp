/*
 * Keeps two things in step with the player's session: the reminders on the device and the push
 * token at the backend. Pausing or quitting cancels old reminders and schedules new ones, while a
 * login or a return only cancels. Each reminder scheduled here passes through
 * `ScheduleLocalNotification`, which moves it out of the quiet hours. Tokens come from
 * `PushMessaging` by an event and are sent once per player; a preference remembers the one that
 * the backend has accepted.
 */
#include "services/notifications/NotificationScheduler.h"

#include "connector/Ostrel.h"
#include "connector/QueueExecutor.h"
#include "connector/UserRequests.h"
#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "services/Methods.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/commerce/EnergyMethods.h"
#include "services/notifications/PushMessaging.h"
#include "services/notifications/TimeUtils.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(NotificationScheduler)

namespace {

constexpr std::string_view EnabledKey = "notificationEnabled";
constexpr std::string_view TokenKey = "DeviceToken";   // of another service; only earlier versions stored it
constexpr std::string_view PushTokenKey = "PushToken"; // the token that the backend has
// Times of day between which no notification is shown.
constexpr int64_t QuietFrom = 23 * Times::MillisecondsPerHour;
constexpr int64_t QuietUntil = 7 * Times::MillisecondsPerHour;

void StorePreference(std::string_view key, const std::string& value)
{
    Preferences::Current().Set(key, value);
    Preferences::Current().Save();
}

} // namespace

bool NotificationScheduler::GetHasEnabledNotifications()
{
    // A missing preference reads as 0, so notifications are off until the first login on this
    // device.
    return Preferences::Current().Get(EnabledKey, int64_t{0}) == 1;
}

void NotificationScheduler::SetHasEnabledNotifications()
{
    Preferences::Current().Set(EnabledKey, int64_t{1});
    Preferences::Current().Save();
}

void NotificationScheduler::RegisterForNotifications() { SetHasEnabledNotifications(); }

// ---- start, pause and end of the game ----

void NotificationScheduler::OnWake()
{
    Singleton::OnWake();
    Debug::Log("App started, remove scheduled notifications"); // which happens at the login
}

void NotificationScheduler::OnStart()
{
    Singleton::OnStart();
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { OnLogin(); });
    UserMethods::OnLogout().Add(this, &NotificationScheduler::OnLogout);
    // Must precede the call of `OnLogin` below: that sets up push messages, which can raise the
    // event at once for a token that is known already.
    if (m_pushMessaging) m_pushMessaging->OnTokenUpdated.Add(this, &NotificationScheduler::OnTokenUpdated);
    // Covers a login that happened before this component started and whose event it has missed.
    if (UserMethods::LoggedIn()) OnLogin();
}

void NotificationScheduler::OnLogin()
{
    // Comes first, because `CancelAllLocalNotifications` does nothing until notifications are
    // enabled.
    RegisterForNotifications();
    if (m_pushMessaging) m_pushMessaging->Initialize();
    CancelAllLocalNotifications();
}

void NotificationScheduler::OnLogout()
{
    StorePreference(TokenKey, "");
    // Forgets what the backend has, so that the next player's login registers the same device
    // token for that player.
    StorePreference(PushTokenKey, "");
    // Makes the answer to a request under way count as outdated, so that it can't store the token
    // again.
    m_tokenBeingSent.clear();
}

void NotificationScheduler::OnPause(bool paused)
{
    if (!UserMethods::LoggedIn()) return;
    Debug::Log(paused ? "App paused, schedule notifications"
                      : "App resumed, remove scheduled notifications and update device token");
    // Also before scheduling, or repeated pauses would pile up the same reminders.
    CancelAllLocalNotifications();
    if (paused) ScheduleNotifications();
}

// Cancels first, because the game may have been paused before, which has scheduled the same notifications.
void NotificationScheduler::OnQuit()
{
    if (!UserMethods::LoggedIn()) return;
    Debug::Log("App quit, schedule notifications");
    CancelAllLocalNotifications();
    ScheduleNotifications();
}

// ---- reminders ----

void NotificationScheduler::ScheduleNotifications()
{
    notificationEvent();
    TournamentMethods::SheduleTournamentNotifications();
    // Brings the energy up to date before the checks below use it.
    EnergyMethods::TryRegenerateEnergy();
    if (!EnergyMethods::ShouldScheduleNotification()) return;
    // Despite its name, the function returns a duration, in ticks.
    const int64_t untilFull = EnergyMethods::TimeUntilEnergyFullTimestamp() / Times::TicksPerMillisecond;
    // The duration is added to the present time to get a moment. Example: 36,000,000,000 ticks are
    // 3,600,000 ms, so the reminder is due in one hour.
    ScheduleLocalNotification(Time::UtcNow() + untilFull, "Tarnwick", Text("notification.energy_full"), Vibrate,
                              NoSound);
}

void NotificationScheduler::CancelAllLocalNotifications()
{
    if (GetHasEnabledNotifications()) Device::Current().CancelNotifications();
}

void NotificationScheduler::ScheduleLocalNotification(int64_t fireTime, const std::string& title,
                                                      const std::string& body, bool vibrate, bool sound)
{
    if (!GetHasEnabledNotifications()) return Debug::Log("Notifications not enabled, will not schedule notificaton");
    // Quiet hours are local, so the time is shifted there and back. Example: with an offset of +2
    // hours, 21:30 UTC is 23:30 local, becomes 7:00 and is scheduled for 5:00 UTC.
    const int64_t time = GetDontDisturbModifiedTime(fireTime + Time::LocalOffset()) - Time::LocalOffset();
    // The device takes a delay in whole seconds: 90,500 ms become 90. A time in the past gives 0
    // instead of a negative delay.
    const int64_t delay = std::max<int64_t>(0, time - Time::UtcNow()) / Times::MillisecondsPerSecond;
    Debug::Log("Schedule notification in " + std::to_string(delay) + " s\n" + body);
    // The callback holds its own copy of the text, as it runs long after this call has ended.
    Device::Current().ScheduleNotification(
        {.delay = delay, .title = title, .body = body, .vibrate = vibrate, .sound = sound, .whenOpened = [body] {
             OnNotificationReceived(body);
         }});
}

int64_t NotificationScheduler::GetDontDisturbModifiedTime(int64_t localTime)
{
    const int64_t timeOfDay = TimeUtils::TimeOfDay(localTime);
    // `QuietUntil` itself isn't quiet any more, though it belongs to the period for `IsTimeBetweenTwoTimes`.
    if (timeOfDay == QuietUntil || !TimeUtils::IsTimeBetweenTwoTimes(timeOfDay, QuietFrom, QuietUntil))
        return localTime;
    // `localTime - timeOfDay` is the midnight that began the day. For 6:00, adding 7 hours gives
    // the end of the same night. For 23:30, it gives a morning that has passed, so a day is added
    // below. 22:59 and 7:00 were returned unchanged above.
    const int64_t morning = localTime - timeOfDay + QuietUntil;
    return timeOfDay >= QuietFrom ? morning + Times::MillisecondsPerDay : morning;
}

void NotificationScheduler::OnNotificationReceived(const std::string& data)
{
    Debug::Log("Notification data:" + data);
    if (data.empty()) return;
    AnalyticsManager::LogCustomEvent("LaunchedFromNotification", AnalyticsManager::Keys().Add("notificationData", data),
                                     AnalyticsManager::EventLevel::Interesting);
}

// ---- the token by which the backend sends push messages ----

void NotificationScheduler::OnTokenUpdated(const std::string& token)
{
    const auto player = UserMethods::Player();
    // The backend stores a token for a user, so there is nothing to register without one.
    if (!UserMethods::LoggedIn() || !player) return;
    StorePreference(TokenKey, ""); // it may be left from an earlier version
    // Tokens are raised again at each set-up, so one that is under way or already accepted isn't
    // sent twice.
    if (token.empty() || token == m_tokenBeingSent || token == Preferences::Current().Get(PushTokenKey, "")) return;
    m_tokenBeingSent = token;
    OstrelConnector::RequestRegisterPushId request;
    request.user = std::make_shared<OstrelConnector::SessionUser>();
    request.user->userId = player->userId;
    request.user->firebaseToken = token;
    Methods::QueueExecutor()->QueueRequest(std::move(request),
                                           [self = Ref(*this), token](const auto& answer, const auto& error) {
                                               // The component may be gone by now, or a logout or a
                                               // newer token may have replaced this one. Such an
                                               // answer must not touch the present state.
                                               if (!self || self->m_tokenBeingSent != token) return;
                                               self->m_tokenBeingSent.clear();
                                               // After a failure nothing is stored, so the same
                                               // token is sent again the next time it is raised.
                                               if (answer && !error) StorePreference(PushTokenKey, token);
                                           });
}
