/*
 * Answers questions about the offers in the commerce details, and describes offers and wallets as
 * text for logs. End dates are shifted from UTC to local time on the way out, so they may only be
 * compared with other local times.
 */
#include "connector/Commerce.h"

#include "connector/Utils.h"

#include <algorithm>

namespace OstrelConnector {

// `offerEnds` is UTC; the result is local time.
int64_t CommerceProductOffer::GetEndDate() const { return offerEnds + Utils::GetUtcOffset(offerEnds); }

bool CommerceProductOffer::HasOfferForProduct(const CommerceProduct& product) const
{
    // Matches the exact name; `productId` plays no part.
    return std::ranges::find(productNames, product.name) != productNames.end();
}

std::string CommerceProductOffer::GetCampaignKeyNoVersion() const
{
    // "spring:3" gives "spring". Without a colon the whole key is kept, and without a key the
    // result is empty.
    const std::string key = campaignKey.value_or(""); // "name:version"
    return key.substr(0, key.find(':'));
}

std::string CommerceProductOffer::ToString() const
{
    std::string names;
    for (const std::string& name : productNames)
        names += (names.empty() ? "" : ",") + name;
    return "[CommerceProductOffer: campaignKey=" + campaignKey.value_or("") + ", productNames=" + names +
           ", availableItems=" + std::to_string(availableItems) + ", offerEnds=" + std::to_string(offerEnds) +
           ", limitedSupply=" + std::to_string(limitedSupply) + "]";
}

const CommerceProductOffer* CommerceDetails::GetOfferForProduct(const CommerceProduct& product) const
{
    // If several offers name the product, the first in the list wins. The result points into
    // `offers`, so it is valid only as long as that list stays unchanged.
    const auto found =
        std::ranges::find_if(offers, [&](const auto& offer) { return offer.HasOfferForProduct(product); });
    return found == offers.end() ? nullptr : &*found;
}

std::optional<int64_t> CommerceDetails::GetFurthestOfferEndDate() const
{
    // Offers that never end are skipped: with ends of 100, -1 and 300, the result is 300 in local
    // time. A result therefore doesn't mean that all offers end.
    std::optional<int64_t> furthest;
    for (const CommerceProductOffer& offer : offers)
        if (offer.HasEndDate()) furthest = std::max(furthest.value_or(offer.GetEndDate()), offer.GetEndDate());
    return furthest;
}

std::string CommerceWallet::ToString() const
{
    return "[CommerceWallet: userId=" + std::to_string(userId) + ", applicationId=" + std::to_string(applicationId) +
           ", currency=" + std::to_string(currency) + ", amount=" + std::to_string(amount) +
           ", autoRefillTimestamp=" + std::to_string(autoRefillTimestamp) + ", CacheIdentifier=" + CacheIdentifier() +
           "]";
}

} // namespace OstrelConnector
