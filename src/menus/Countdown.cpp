#include "menus/Countdown.h"

#include "connector/Times.h"
#include "ui/texts/Text.h"

#include <algorithm>

Countdown Countdown::Of(int64_t millisecondsLeft)
{
    using namespace Times;

    // The whole time is rounded up before it is split into two units: a moment less than an hour is "1 h 0 min", not
    // "60 min". Each limit below is tested in a smaller unit: rounded up to hours, 23 h 1 min would already be a day.
    const auto timeLeftIn = [&](int64_t unit) { return (std::max<int64_t>(millisecondsLeft, 0) + unit - 1) / unit; };
    const int64_t hours = timeLeftIn(MillisecondsPerHour), minutes = timeLeftIn(MillisecondsPerMinute);
    const int64_t seconds = timeLeftIn(MillisecondsPerSecond);
    const auto format = [](std::string_view key, int64_t larger, int64_t smaller, float refreshIn) {
        return Countdown{Text(key, std::to_string(larger), std::to_string(smaller)), refreshIn};
    };
    if (minutes >= 24 * 60) return format("ui.countdown.days.format", hours / 24, hours % 24, /*refreshIn=*/60);
    if (seconds >= 60 * 60) return format("ui.countdown.hours.format", minutes / 60, minutes % 60, /*refreshIn=*/10);
    // These two texts show only the larger unit.
    if (seconds >= 60) return format("ui.countdown.minutes.format", minutes, /*smaller=*/0, /*refreshIn=*/10);
    return format("ui.countdown.seconds.format", seconds, /*smaller=*/0, /*refreshIn=*/1);
}

std::string HoursAndMinutes(int64_t milliseconds)
{
    using namespace Times;

    const std::string hours = std::to_string(milliseconds / MillisecondsPerHour);
    const std::string minutes = std::to_string(milliseconds % MillisecondsPerHour / MillisecondsPerMinute);
    return hours == "0" ? minutes + "min" : hours + "h " + minutes + "min";
}

std::string UnlimitedEnergyTime(int64_t milliseconds)
{
    using namespace Times;

    const std::string minutes = std::to_string(milliseconds / MillisecondsPerMinute % 60);
    if (milliseconds >= MillisecondsPerHour)
        return Text("ui.unlimited_energy.hours.format", std::to_string(milliseconds / MillisecondsPerHour), minutes);
    return Text("ui.unlimited_energy.minutes.format", minutes,
                std::to_string(milliseconds / MillisecondsPerSecond % 60));
}
