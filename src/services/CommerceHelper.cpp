/*
 * Tells whether the player's time without ads is still running, by converting the server's
 * milliseconds since 1970 to the document's ticks.
 */
#include "services/CommerceHelper.h"

#include "services/CommonHelper.h"
#include "services/UserMethods.h"

namespace {

// The player's document counts 100 nanoseconds from the year 1.
constexpr int64_t TicksOf1970 = 621'355'968'000'000'000;
constexpr int64_t TicksPerMillisecond = 10'000;

} // namespace

bool CommerceHelper::IsAdsFreePurchased()
{
    const int64_t end = UserMethods::PlayerState().AdsFreeTimestamp;
    // -1 means without end; 0 and other negative values mean no purchase.
    if (end <= 0) return end == -1;
    return CommonHelper::GetCurrentServerTime() * TicksPerMillisecond + TicksOf1970 < end;
}
