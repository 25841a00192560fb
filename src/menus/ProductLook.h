#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class BoosterMenuCard;
struct Booster;
namespace OstrelConnector {
struct CommerceProduct;
}

// How products and their prices are shown wherever something is sold.
namespace ProductLook {

using OstrelConnector::CommerceProduct;

// Returns the name of the currency's sprite; empty if the currency is unknown.
std::string_view CurrencyIcon(int32_t currency);

std::shared_ptr<const Booster> CardOf(const CommerceProduct& product); // null if the product isn't a card
void ShowCard(BoosterMenuCard& card, const std::shared_ptr<const Booster>& booster);

// None if the product doesn't say for how many hours it gives unlimited energy.
std::optional<std::string> UnlimitedEnergyTitle(const CommerceProduct& product);
std::string TimeWithoutAds(const CommerceProduct& product);

} // namespace ProductLook
