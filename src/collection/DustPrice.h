#pragma once

namespace OstrelConnector {
struct CommercePrice;
struct CommerceProduct;
} // namespace OstrelConnector

// What a copy beyond the first brings. Null for what can't be sold for dust.
const OstrelConnector::CommercePrice* DustPriceOf(const OstrelConnector::CommerceProduct& product);
