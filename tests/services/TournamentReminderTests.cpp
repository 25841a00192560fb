#include "platform/files/Preferences.h"
#include "platform/text/Dates.h"
#include "services/notifications/NotificationScheduler.h"
#include "tests/support/PlayerOfTest.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

using namespace Times;

// Formats a time of January 2026 as the settings contain it: "2026-01-03T12:00:00".
std::string FormatDate(int64_t time)
{
    const int64_t day = time / MillisecondsPerDay * MillisecondsPerDay;
    std::string date = "2026-01-01";
    while (*ReadDate(date) != day) {
        const int next = std::stoi(date.substr(8)) + 1;
        date = "2026-01-" + std::string(next < 10 ? "0" : "") + std::to_string(next);
    }
    const auto twoDigits = [](int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    const int64_t rest = time - day;
    return date + "T" + twoDigits(rest / MillisecondsPerHour) + ":" + twoDigits(rest / MillisecondsPerMinute % 60) +
           ":00";
}

} // namespace

TEST(TournamentReminders, AnnounceTheBeginAndTheEndOfATournament)
{
    PlayerOfTest player;
    const auto hours = [&](double count) {
        return player.now + static_cast<int64_t>(count * static_cast<double>(MillisecondsPerHour));
    };
    player.now = *ReadDate("2026-01-05T12:00:00");
    Time::SetUtcNow(player.now);
    Preferences::Current().Set("forceLocalTime", 1); // the game uses the device's time, not the backend's
    NotificationScheduler::SetHasEnabledNotifications();
    UserMethods::PlayerState().ActiveTournamentTier = "mine"; // the id of a tier in the settings below

    struct Case {
        double begins, ends;            // hours from now
        std::optional<double> reminder; // hours from now, if there is one
        const char* text;
    };
    const Case cases[] = {
        {240, 480, 240 + 1 / 60.0, // a minute after the start
         "Lake cup has begun. The lanterns are lit."},
        {-24, 60, 24, "Lake cup: your run is still open for 1 day."},   // tomorrow, a day and a half before the end
        {-24, 20, 8, "Lake cup: your run is still open for 12 hours."}, // never later than 12 hours before the end
        {-24, 12.5, std::nullopt, ""},                                  // the reminder would come within an hour
        {-24, 240, std::nullopt, ""},                                   // there is plenty of time left
        {-24, -1, std::nullopt, ""},                                    // the tournament is over
    };
    for (const Case& given : cases) {
        auto settings = std::make_shared<OstrelConnector::Settings>();
        settings->properties = {
            {"TournamentConfig1", R"({"tournaments":[{"headerKey":"tournament.lake_cup","startDate":")" +
                                      FormatDate(hours(given.begins)) + R"(","endDate":")" +
                                      FormatDate(hours(given.ends)) + R"(","tournamentTiers":[{"id":"mine"}]}]})"}};
        Methods::Persistence()->Put("client_settings", settings);
        TournamentMethods::Init();
        Device::Current().CancelNotifications();
        TournamentMethods::SheduleTournamentNotifications();
        const auto& scheduled = RecordingDevice::Current().notifications;
        ASSERT_EQ(scheduled.size(), given.reminder ? 1u : 0u) << given.begins << " " << given.ends;
        if (!given.reminder) continue;
        EXPECT_EQ(scheduled.front().body, given.text);
        EXPECT_NEAR(static_cast<double>(scheduled.front().delay), *given.reminder * 3600, 2);
    }
}
