/*
 * Turns a product's data into what the menus show for it: a sprite name, a card or a text. The
 * functions share no state and don't call one another, so a caller combines those it needs. An
 * unknown currency, a product that isn't a card and one without energy hours give an empty name,
 * null and none.
 */
#include "menus/ProductLook.h"

#include "menus/BoosterMenuCard.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "ui/texts/Text.h"

std::string_view ProductLook::CurrencyIcon(int32_t currency)
{
    // The IDs below are text, so the number is converted before it is compared.
    const std::string id = std::to_string(currency);
    if (id == CommerceMethods::CoinsCurrencyID) return CommerceHelper::CoinCurrencyIcon;
    if (id == CommerceMethods::GemsCurrencyID) return CommerceHelper::GemCurrencyIcon;
    return id == CommerceMethods::DustCurrencyID ? "gem_dust" : "";
}

std::shared_ptr<const Booster> ProductLook::CardOf(const CommerceProduct& product)
{
    const std::string& prefix = CommerceMethods::CommerceConfig().BoosterPrefix;
    if (!product.name.starts_with(prefix)) return nullptr;
    // What follows the prefix is the name to look up.
    return BoosterLoader::Instance()->GetBoosterWithName(std::string_view(product.name).substr(prefix.size()));
}

void ProductLook::ShowCard(BoosterMenuCard& card, const std::shared_ptr<const Booster>& booster)
{
    // The player needn't own the card: this only hides its cost and whether it is new.
    card.SetUpAsOwned(booster, BoosterMenuCard::DisplayMode::Hand);
    card.GetTransform().SetLocalRotation(Quaternion(1, 0, 0, 0)); // upright
}

std::optional<std::string> ProductLook::UnlimitedEnergyTitle(const CommerceProduct& product)
{
    const auto energy = CommerceHelper::GetEnergyConfig(product.config);
    if (!energy) return std::nullopt;
    return ToUpperCase(Text("ui.shop_unlimited_energy.title", std::to_string(energy->time))); // in hours
}

std::string ProductLook::TimeWithoutAds(const CommerceProduct& product)
{
    constexpr int32_t ForEver = -1;

    const int32_t days = CommerceHelper::DaysProductIsRemovingAds(product);
    // This has to come before the plural text, which would otherwise show -1 as a number of days.
    // 1 takes the singular text, 0 and 2 the plural.
    if (days == ForEver) return Text("ui.remove_ads.title.infinity");
    return Text(days == 1 ? "ui.remove_ads.title.day" : "ui.remove_ads.title.days", std::to_string(days));
}
