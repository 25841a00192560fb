#include "shop/StarterPackCell.h"

#include "menus/BoosterMenuCard.h"
#include "menus/MenuScroller.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/ProductLook.h"
#include "menus/TopBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WhileAlive.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceHelper.h"
#include "services/tournaments/TournamentHelper.h"
#include "shop/BundleInventoryCell.h"
#include "shop/OfferCountdown.h"
#include "ui/layout/FixedLayout.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/navigation/ViewController.h"
#include "ui/shades/BlockerSpinnerView.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(StarterPackCell)

using Entries = std::vector<OstrelConnector::CommerceBundleConfigEntry>;

void StarterPackCell::OnStart() { m_uiItem->OnClick.Add(this, &StarterPackCell::OnBuyClicked); }

// ---- showing the offer ----

void StarterPackCell::SetUpStarterPack(Product starterPackProduct)
{
    if (!starterPackProduct) return;
    m_product = std::move(starterPackProduct);
    constexpr float RoundingError = 0.001f; // of the type float: without this, 0.53 would be shown as 52 %
    if (const auto config = CommerceHelper::GetOfferBundleConfig(m_product->config))
        m_percentOffText->SetText(
            "-" + std::to_string(std::lround(std::floor(config->percentOff * 100 + RoundingError))) + "%");
    if (m_product->type == CommerceMethods::BUNDLE && m_product->bundleConfig) ShowItems();
    SetupPriceTag();
    m_updateTimer = 0; // shows the countdown in the next frame
}

void StarterPackCell::ShowItems()
{
    const auto config = CommerceHelper::GetOfferBundleConfig(m_product->config);
    const Entries& entries = m_product->bundleConfig->bundleEntries;
    size_t index = 0;
    for (const auto& entry : SortBundleEntries(entries)) {
        const Product product = CommerceMethods::GetProductWithName(entry.productName);
        // Not shown: the time without ads, and the product that only marks that the player has bought the offer.
        if (product->name.starts_with(CommerceMethods::CommerceConfig().AdsFreeProductName) ||
            (config && product->name == config->oneTimeMarker))
            continue;
        const RewardType type = TournamentHelper::GetRewardTypeFromProduct(*product);
        GetCell(index++).SetUpCell(type, *product, entry.amount, GetSpriteName(type), GetSpriteScale(type),
                                   GetCurrencySprite(type));
    }
    m_fixedLayout->SetNumberOfColumns(static_cast<int>(entries.size())); // all cells lie in one row
}

Entries StarterPackCell::SortBundleEntries(const Entries& entries)
{
    Entries sorted;
    for (const auto& entry : entries) {
        const Product product = CommerceMethods::GetProductWithName(entry.productName);
        switch (product ? TournamentHelper::GetRewardTypeFromProduct(*product) : RewardType::Unknown) {
        case RewardType::Unknown:
            break;
        case RewardType::Coin:
        case RewardType::Gem:
            // To the second position, or to the first if the list is still empty.
            sorted.insert(sorted.begin() + std::min<ptrdiff_t>(1, std::ssize(sorted)), entry);
            break;
        case RewardType::UnlimitedEnergyBig:
        case RewardType::UnlimitedEnergySmall:
            sorted.insert(sorted.begin(), entry);
            break;
        default:
            sorted.push_back(entry);
        }
    }
    return sorted;
}

// Makes the cell if `index` is the next new one.
BundleInventoryCell& StarterPackCell::GetCell(size_t index)
{
    if (index == m_cells.size())
        m_cells.emplace_back(SceneObject::Instantiate(*m_inventoryTemplate, &m_fixedLayout->GetObject())
                                 .GetComponent<BundleInventoryCell>());
    return *m_cells[index];
}

std::string_view StarterPackCell::GetSpriteName(RewardType type) const
{
    switch (type) {
    case RewardType::Coin:
        return m_coinsSprite;
    case RewardType::Gem:
        return m_gemsSprite;
    case RewardType::PremiumCard:
        return m_premiumPackSprite;
    case RewardType::CommonCard:
        return m_commonSpritePack;
    case RewardType::UnlimitedEnergyBig:
        return "icon_48hUnlimited";
    case RewardType::UnlimitedEnergySmall:
        return "icon_8hUnlimited";
    default:
        return "";
    }
}

std::string_view StarterPackCell::GetCurrencySprite(RewardType type)
{
    if (type == RewardType::Coin) return CommerceHelper::CoinCurrencyIcon;
    // Packs of cards have the icon of gems, too.
    const bool hasGem = type == RewardType::Gem || type == RewardType::PremiumCard || type == RewardType::CommonCard;
    return hasGem ? CommerceHelper::GemCurrencyIcon : "";
}

float StarterPackCell::GetSpriteScale(RewardType type) const
{
    const auto found = std::ranges::find(m_scales, type, &ScaleHelper::m_rewardType);
    return found == m_scales.end() ? 1 : found->m_scale;
}

void StarterPackCell::SetupPriceTag()
{
    m_buyButton->SetInteractable(!IsBusy() && !m_product->prices.empty());
    if (m_product->prices.empty()) return;
    m_price->SetText(std::to_string(m_product->prices.front().amount));
    m_currencyIcon->SetSprite(ProductLook::CurrencyIcon(m_product->prices.front().currency));
}

void StarterPackCell::OnUpdate()
{
    m_updateTimer -= Time::Delta();
    if (m_updateTimer > 0) return;
    const OfferCountdown countdown = OfferCountdown::Now();
    m_updateTimer = countdown.refreshIn;
    m_countdownText->SetText(Text("ui.shop_view.starter_pack.ends_in", countdown.text));
    if (countdown.hasEnded && !IsBusy()) EndOffer();
}

// ---- buying ----

void StarterPackCell::OnBuyClicked()
{
    constexpr float AnswerTimeout = 10; // seconds until the shop can be used again, even without an answer

    if (!m_buyButton->IsInteractable() || MenuScroller::Instance()->IsScolling()) return;
    if (GetComponentInParent<ViewController>()->IsDoubleClickPending()) return;
    const CommercePrice price = m_product->prices.front();
    if (!Purchases::CanAfford(price, /*count=*/1))
        return OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney, price.currency);
    m_buyButton->SetInteractable(false);
    BlockerSpinnerView::Instance()->ShowBlocker();
    m_timeout = CallLater(AnswerTimeout, [] { BlockerSpinnerView::Instance()->CloseBlocker(); });
    Purchases::BuyBundle(*m_product, price,
                         WhileAlive(this, [this](auto answer, const auto& awarded) { OnAnswer(answer, awarded); }));
}

void StarterPackCell::OnAnswer(Purchases::Answer answer, const std::vector<ItemWithProduct>& awarded)
{
    m_timeout.Stop();
    BlockerSpinnerView::Instance()->CloseBlocker();
    if (answer != Purchases::Answer::Bought) {
        m_buyButton->SetInteractable(true);
        OutOfCurrencyPopup::Instance()->Explain(answer, m_product->prices.front().currency);
    } else if (IsActiveAndEnabled()) {
        m_claim = StartSequence(AnimateProductClaim(awarded));
    } else {
        EndOffer(); // the player has left the shop, so the items can't be shown
    }
}

// Shows the bought items one by one. They belong to the player already.
Sequence StarterPackCell::AnimateProductClaim(std::vector<ItemWithProduct> awarded)
{
    constexpr int Icons = 10;

    const auto popupsAreGone = [] {
        const NavigationManager& navigation = *NavigationManager::Instance();
        return !navigation.IsRunningViewAction() && navigation.StackSize() == 1;
    };
    // Between two popups, a press of the back key would close the game. While the page has a handler for the key, that
    // doesn't happen. The handler is gone once `subscriber` is.
    const Object subscriber;
    GetComponentInParent<ViewController>()->OnBackPressed.Add(&subscriber, [] {});
    co_await Seconds(0.5);
    for (const Ref<BundleInventoryCell>& cell : m_cells)
        for (const ItemWithProduct& item : awarded) {
            if (!item.product || item.product->name != cell->GetProductName()) continue;
            co_await Until(popupsAreGone); // the player may be buying something else
            const CommerceProduct& product = *item.product;
            if (product.HasAmount()) {
                TopBar::Instance()->AnimateCurrencyToTopBar(
                    cell->GetImage().GetTransform().GetPosition(),
                    static_cast<CommerceCurrencyTypes>(product.walletAmount->currency), Icons);
                cell->GetImage().GetObject().SetActive(false);
                co_await Seconds(0.8);
            } else if (CommerceMethods::IsUnlimitedEnergyProduct(product)) {
                OnGotUnlimitedEnergy(product); // opens a popup that shows the energy
                cell->GetImage().GetObject().SetActive(false);
                co_await Seconds(2);
            }
            // Only cells of single cards have a card.
            auto* card = cell->GetCard() ? cell->GetCard()->GetComponent<BoosterMenuCard>() : nullptr;
            if (!card) continue;
            OnGotCardPack(*card); // opens a popup that shows the card
            co_await Seconds(2);
        }
    co_await Until(popupsAreGone);
    EndOffer();
}

void StarterPackCell::EndOffer()
{
    GetObject().SetActive(false);
    OnClaimCompleted();
}
