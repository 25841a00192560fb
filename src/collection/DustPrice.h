#pragma once

namespace OstrelConnector {
struct CommercePrice;
struct CommerceProduct;
} // namespace OstrelConnector

// Returns what a player gets for selling one copy of a card, in dust; null if the product can't be sold for dust.
const OstrelConnector::CommercePrice* DustPriceOf(const OstrelConnector::CommerceProduct& product);
