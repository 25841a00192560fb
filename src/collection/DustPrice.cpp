/*
 * Searches a product's sell prices for the first one in dust and returns a pointer into that
 * product, which must therefore outlive the result.
 */
#include "collection/DustPrice.h"

#include "connector/Commerce.h"
#include "services/commerce/CommerceCurrencyTypes.h"

#include <algorithm>

const OstrelConnector::CommercePrice* DustPriceOf(const OstrelConnector::CommerceProduct& product)
{
    const auto found = std::ranges::find(product.sellPrices, static_cast<int32_t>(CommerceCurrencyTypes::Dust),
                                         &OstrelConnector::CommercePrice::currency);
    return found == product.sellPrices.end() ? nullptr : &*found;
}
