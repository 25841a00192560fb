#include "menus/Countdown.h"

#include "connector/Times.h"
#include "platform/text/Text.h"
#include "ui/texts/LanguageProvider.h"

Countdown Countdown::Of(int64_t left)
{
    using namespace Times;

    const int64_t days = left / MillisecondsPerDay, hours = left / MillisecondsPerHour;
    const int64_t minutes = left / MillisecondsPerMinute % 60, seconds = left / MillisecondsPerSecond % 60;
    const auto tell = [](std::string_view key, int64_t first, int64_t second, float refreshIn) {
        return Countdown{
            FillText(LanguageProvider::GetNamedTextImmediate(key), {std::to_string(first), std::to_string(second)}),
            refreshIn};
    };
    if (days >= 1) return tell("ui.countdown.days.format", days, hours % 24 + 1, 60);
    if (hours >= 1) return tell("ui.countdown.hours.format", hours, minutes + 1, 10);
    if (minutes >= 1) return tell("ui.countdown.minutes.format", minutes + 1, 0, 10);
    return tell("ui.countdown.seconds.format", left <= 0 ? 0 : seconds + 1, 0, 1);
}
