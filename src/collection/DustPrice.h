#pragma once

namespace OstrelConnector {
struct CommercePrice;
struct CommerceProduct;
} // namespace OstrelConnector

// The dust that a copy beyond the first brings; null if the product can't be sold for dust.
const OstrelConnector::CommercePrice* DustPriceOf(const OstrelConnector::CommerceProduct& product);
