#include "connector/Times.h"
#include "platform/objects/Time.h"
#include "services/notifications/NotificationScheduler.h"
#include "services/player/CommonHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

using namespace Times;

namespace {

// Schedules a reminder. `time` is by the backend's clock, from which the device's may differ.
void Remind(int64_t time, const std::string& text)
{
    const int64_t onDevice = time - CommonHelper::GetCurrentServerTime() + Time::UtcNow();
    NotificationScheduler::ScheduleLocalNotification(onDevice, "Tarnwick", text, NotificationScheduler::Vibrate,
                                                     NotificationScheduler::NoSound);
}

// Returns the end of the quiet hours for a time within them, else the time itself. Both are in UTC.
int64_t AfterQuietHours(int64_t time)
{
    return NotificationScheduler::GetDontDisturbModifiedTime(time + Time::LocalOffset()) - Time::LocalOffset();
}

// Reminds the player a day from now, but 12 hours before the end at the latest, so that there is time for more matches.
// Schedules no reminder if there will be three days left or more, or if it would come within an hour.
void RemindOfEnd(const Tournament& tournament)
{
    const int64_t now = CommonHelper::GetCurrentServerTime(), end = tournament.GetEndDate();
    const int64_t time = AfterQuietHours(std::min(now + MillisecondsPerDay, end - 12 * MillisecondsPerHour));
    const int64_t left = end - time;
    if (left >= 3 * MillisecondsPerDay || time - now <= MillisecondsPerHour) return;
    const std::string countdown =
        left > MillisecondsPerDay ? Text("ui.countdown.days_only.format", std::to_string(left / MillisecondsPerDay))
                                  : Text("ui.countdown.hours_only.format", std::to_string(left / MillisecondsPerHour));
    Remind(time, Text("notification.tournament_reminder.format", Text(tournament.headerKey), countdown));
}

} // namespace

void TournamentMethods::SheduleTournamentNotifications()
{
    for (const auto& tournament : GetAllTournaments()) {
        if (tournament->endDate.IsEmpty()) continue;
        if (tournament->GetStartDate() > CommonHelper::GetCurrentServerTime())
            Remind(tournament->GetStartDate() + MillisecondsPerMinute,
                   Text("notification.new_tournament.format", Text(tournament->headerKey)));
        else if (std::ranges::any_of(tournament->tournamentTiers, TournamentHelper::IsTournamentTierActive))
            RemindOfEnd(*tournament);
    }
}
