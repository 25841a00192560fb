/*
 * Subtracts the server's current time from the stored end of the starter pack's offer; at exactly
 * 0 it has ended.
 */
#include "shop/OfferCountdown.h"

#include "connector/Times.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

OfferCountdown OfferCountdown::Now()
{
    const int64_t left = Times::UnixFromTicks(UserMethods::PlayerState().StarterBundleEndsTimestamp) -
                         CommonHelper::GetCurrentServerTime();
    return {Countdown::Of(left), /*hasEnded=*/left <= 0};
}
