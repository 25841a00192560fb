#include "menus/Countdown.h"

#include "connector/Times.h"
#include "ui/texts/Text.h"

#include <algorithm>

Countdown Countdown::Of(int64_t left)
{
    using namespace Times;

    // Rounded up before it is split: an hour less a moment is "1 h 0 min", not "60 min".
    const auto count = [&](int64_t unit) { return (std::max<int64_t>(left, 0) + unit - 1) / unit; };
    const int64_t hours = count(MillisecondsPerHour), minutes = count(MillisecondsPerMinute);
    const int64_t seconds = count(MillisecondsPerSecond);
    const auto tell = [](std::string_view key, int64_t first, int64_t second, float refreshIn) {
        return Countdown{Text(key, std::to_string(first), std::to_string(second)), refreshIn};
    };
    if (minutes >= 24 * 60) return tell("ui.countdown.days.format", hours / 24, hours % 24, 60);
    if (seconds >= 60 * 60) return tell("ui.countdown.hours.format", minutes / 60, minutes % 60, 10);
    if (seconds >= 60) return tell("ui.countdown.minutes.format", minutes, 0, 10);
    return tell("ui.countdown.seconds.format", seconds, 0, 1);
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
