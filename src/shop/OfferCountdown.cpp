#include "shop/OfferCountdown.h"

#include "connector/Times.h"
#include "platform/text/Text.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/texts/LanguageProvider.h"

#include <algorithm>

// The last number is rounded up, so that the time never reads 0 before it has ended.
OfferCountdown OfferCountdown::Now()
{
    using namespace Times;

    const int64_t left =
        UnixFromTicks(UserMethods::PlayerState().StarterBundleEndsTimestamp) - CommonHelper::GetCurrentServerTime();
    const int64_t days = left / MillisecondsPerDay, hours = left / MillisecondsPerHour;
    const int64_t minutes = left / MillisecondsPerMinute % 60, seconds = left / MillisecondsPerSecond % 60;
    const auto tell = [left](std::string_view key, int64_t first, int64_t second, float refreshIn) {
        return OfferCountdown{
            FillText(LanguageProvider::GetNamedTextImmediate(key), {std::to_string(first), std::to_string(second)}),
            refreshIn, left <= 0};
    };
    if (days >= 1) return tell("ui.countdown.days.format", days, hours % 24 + 1, 60);
    if (hours >= 1) return tell("ui.countdown.hours.format", hours, minutes + 1, 10);
    if (minutes >= 1) return tell("ui.countdown.minutes.format", minutes + 1, 0, 10);
    return tell("ui.countdown.seconds.format", left <= 0 ? 0 : seconds + 1, 0, 1);
}
