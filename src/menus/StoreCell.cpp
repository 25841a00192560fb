#include "menus/StoreCell.h"

#include "menus/BoosterMenuCard.h"
#include "menus/ProductLook.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/ads/AdManager.h"
#include "services/boosters/Booster.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "ui/scrolling/EndClicks.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(StoreCell)

namespace {

// Shows or hides a part of the cell. Does nothing if the cell's template doesn't have that part.
void Show(const Ref<SceneObject>& part, bool visible)
{
    if (part) part->SetActive(visible);
}

template <class T>
void Show(const Ref<T>& part, bool visible)
{
    if (part) part->GetObject().SetActive(visible);
}

} // namespace

void StoreCell::OnStart()
{
    m_uiItem->OnClick.Add(this, [this] {
        if (!m_buyButton || m_buyButton->IsInteractable()) OnClick(*this);
    });
    // Only cells of daily cards have `m_owned`.
    if (m_owned) CommerceMethods::OnProductPurchased().Add(this, [this](const auto&) { ShowWhetherOwned(); });
}

void StoreCell::SetupCell(ProductRef product, StoreCellType type)
{
    // A finger that is still down was meant for the former product, and mustn't buy this one.
    if (m_product && m_product->name != product->name) EndClicks(GetObject());
    m_product = std::move(product);
    m_booster = nullptr;
    m_type = type;
    Show(m_card, type == StoreCellType::DailyCard);
    Show(m_image, type != StoreCellType::DailyCard && type != StoreCellType::BoosterPack);
    switch (type) {
    case StoreCellType::CoinPack:
    case StoreCellType::GemPack:
        SetupCoinAndGemsPack();
        break;
    case StoreCellType::GemRefill:
        SetupGemRefillPack();
        break;
    case StoreCellType::DailyCard:
        SetupDailyCard();
        break;
    case StoreCellType::RandomBooster: // its template has all texts and pictures
        break;
    case StoreCellType::BoosterPack:
        SetupBoosterPack();
        break;
    case StoreCellType::EnergyPack:
        SetupEnergyPack();
        break;
    }
    SetupRemoveAds();
}

void StoreCell::SetupCoinAndGemsPack()
{
    if (!m_product->HasAmount()) return SetupPriceTag();
    m_title->SetText(std::to_string(m_product->Amount()));
    const std::string currency = m_product->walletAmount->GetCurrencyId();
    if (currency == CommerceMethods::CoinsCurrencyID || currency == CommerceMethods::GemsCurrencyID)
        m_image->SetSprite(m_product->name); // the sprites are named after the products
    SetupPriceTag();
}

void StoreCell::SetupGemRefillPack()
{
    m_title->SetText(Text("ui.shop_refill_gems.amount", std::to_string(m_product->Amount())));
    m_image->SetSprite(m_product->name);
    SetupPriceTag();
}

void StoreCell::SetupDailyCard()
{
    m_booster = ProductLook::CardOf(*m_product);
    ProductLook::ShowCard(*m_card, m_booster);
    SetupPriceTag();
    ShowWhetherOwned();
}

// A card that the player owns isn't sold again.
void StoreCell::ShowWhetherOwned()
{
    const bool isOwned = m_booster && BoosterHelper::IsUserOwningBooster(m_booster->boosterInternalName);
    Show(m_owned, isOwned);
    Show(m_buyButton, !isOwned);
}

void StoreCell::SetupBoosterPack()
{
    if (!m_cardPack) {
        // The first child of `m_cardNode` is the place for the pack.
        m_cardPack = SceneObject::Instantiate(*m_cardPackTemplate, &m_cardNode->GetChild(0));
        m_cardPack->GetTransform().SetLocalPosition({0, 0, 0});
        m_cardPack->GetTransform().SetLocalScale({1.2f, 1.2f, 1.2f});
    }
    // These texts describe the card pack, despite their keys.
    m_title->SetText(Text("ui.shop.packs.random_booster_2.title"));
    m_title->SetColor(m_premiumCardColor);
    m_description->SetText(Text("ui.shop.packs.random_booster_2.description"));
    SetupPriceTag();
}

void StoreCell::SetupEnergyPack()
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    if (m_product->name == config.RefillAllMissingEnergy) return SetupEnergyRefillPack();
    const bool isSmall = m_product->name == config.UnlimitedEnergySmall;
    if (const auto title = ProductLook::UnlimitedEnergyTitle(*m_product)) m_title->SetText(*title);
    m_image->SetSprite(isSmall ? "icon_8hUnlimited" : "icon_48hUnlimited");
    Show(m_bestValueTag, !isSmall);
    SetupPriceTag();
}

// The price of a full bar depends on the player's level.
void StoreCell::SetupEnergyRefillPack()
{
    m_title->SetText(ToUpperCase(Text("ui.shop_refill_energy.title")));
    m_image->SetSprite("icon_FullEnergyStore");
    Show(m_bestValueTag, false);
    m_price->SetText(std::to_string(EnergyConfigMethods::PriceForRefillAll()));
    if (!m_product->prices.empty()) ShowCurrency(m_product->prices.front().currency);
}

// Shows the first price above 0, since nothing is given away here. If all prices are 0, shows the last one.
void StoreCell::SetupPriceTag()
{
    for (const OstrelConnector::CommercePrice& price : m_product->prices) {
        m_price->SetText(std::to_string(price.amount));
        ShowCurrency(price.currency);
        if (price.amount > 0) return;
    }
}

void StoreCell::ShowCurrency(int32_t currency)
{
    const std::string_view icon = ProductLook::CurrencyIcon(currency);
    if (!icon.empty()) m_currencyIcon->SetSprite(icon);
    Show(m_currencyIcon, true);
}

// The note that the product removes ads is hidden if the game shows none anyway.
void StoreCell::SetupRemoveAds()
{
    if (!m_removeAds) return;
    const AdManager* ads = AdManager::Instance();
    const bool isShown = ads && ads->CanShowAds() && CommerceHelper::IsProductGivingAdsFree(*m_product);
    m_removeAds->SetActive(isShown);
    if (isShown) m_removeAdsText->SetText(ProductLook::TimeWithoutAds(*m_product));
}
