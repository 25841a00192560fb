#include "services/commerce/CommerceHelper.h"

#include "connector/Times.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

bool CommerceHelper::IsAdsFreePurchased()
{
    const int64_t end = UserMethods::PlayerState().AdsFreeTimestamp;
    if (end <= 0) return end == -1;
    return Times::TicksFromUnix(CommonHelper::GetCurrentServerTime()) < end;
}
