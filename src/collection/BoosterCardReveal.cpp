#include "collection/BoosterCardReveal.h"

#include "collection/packs/RevealCardEffect.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/ProductLook.h"
#include "menus/RarityLook.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterHelper.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

REGISTER_COMPONENT(BoosterCardReveal)

namespace {

constexpr float AnswerTimeout = 8; // seconds

} // namespace

void BoosterCardReveal::OnStart()
{
    m_viewController->OnWillShow.Add(this, &BoosterCardReveal::OnWillShow);
    m_viewController->OnShown.Add(this, &BoosterCardReveal::OnShown);
    m_viewController->OnWillHide.Add(this, &BoosterCardReveal::OnWillHide);
    m_viewController->OnBackPressed.Add(this, &BoosterCardReveal::BackgroundClicked);
    m_blocker->OnClick.Add(this, &BoosterCardReveal::BackgroundClicked);
    m_buyButtonUiItem->OnClick.Add(this, &BoosterCardReveal::OnBuyClicked);
    m_cardEffect->OnRevealAnimationFinished.Add(this, &BoosterCardReveal::Hide);
}

void BoosterCardReveal::SetupView(StoreCellType cellType, CommerceMethods::Product product,
                                  std::shared_ptr<const Booster> booster, SceneObject* objectToAnimate)
{
    StopWaiting();
    m_cellType = cellType;
    m_product = std::move(product);
    m_booster = std::move(booster);
    m_objectToAnimate = objectToAnimate;
    m_revealStarted = m_waitingForPurchase = m_isDismissable = m_animateRevealOnShow = false;
}

void BoosterCardReveal::ShowDirectly(std::shared_ptr<const Booster> booster)
{
    m_booster = std::move(booster);
    m_animateRevealOnShow = m_revealStarted = true;
    m_isDismissable = m_waitingForPurchase = false;
}

// ---- the offer ----

void BoosterCardReveal::OnWillShow()
{
    m_infoBox->SetActive(false);
    m_night->GetObject().SetActive(false); // darkens the background while a card is turned over
    m_buyInfo->SetActive(!m_animateRevealOnShow);
    m_buyInfo->GetTransform().SetLocalScale(1); // it shrinks when it is hidden after a purchase
    if (m_animateRevealOnShow) return;          // the player owns the card already
    SetBuyable(true);
    m_disableButtonText->SetText(Text("ui.reveal_waiting_for_purchase"));
    SetupPriceTag();
    if (m_cellType == StoreCellType::DailyCard)
        ShowDailyCard();
    else if (m_cellType == StoreCellType::RandomBooster || m_cellType == StoreCellType::BoosterPack)
        ShowRandomCard();
}

void BoosterCardReveal::ShowDailyCard()
{
    SetUpBuyTitleColor();
    m_titleBuyInfo->SetText(ToUpperCase(Text("ui.buy_button_text", Text(m_booster->NameLocalisationKey()))));
    m_descriptionBuyInfo->SetText(Text(m_booster->DescriptionLocalisationKey()));
    const bool isOwned = BoosterHelper::IsUserOwningBooster(m_booster->boosterInternalName);
    if (isOwned) m_disableButtonText->SetText(Text("ui.in_collection_text"));
    // A player who comes back before the answer to a purchase keeps waiting for it, and can't pay twice. A pending
    // purchase counts as a started reveal.
    m_revealStarted = m_waitingForPurchase = m_mayLeave = !isOwned && Purchases::IsPending(m_product->name);
    SetBuyable(!isOwned && !m_waitingForPurchase);
    AnimateCard(m_scaleFactorDailyCard); // flies the picture in from the shop
}

// Also shows the rarity of the card.
void BoosterCardReveal::SetUpBuyTitleColor()
{
    m_rarityTitle->GetObject().SetActive(true);
    m_cardRarityIcon->GetObject().SetActive(true);
    RarityLook::Show(m_booster->rariry, Text(m_booster->RarityKey()), *m_cardRarityIcon, *m_rarityTitle);
    m_titleBuyInfo->SetColor(RarityLook::Of(m_booster->rariry).color);
}

void BoosterCardReveal::ShowRandomCard()
{
    const bool isBig = m_cellType == StoreCellType::BoosterPack ||
                       m_product->name.find(CommerceMethods::CommerceConfig().BigRandomCardPrefix) != std::string::npos;
    const std::string key = isBig ? "ui.shop.packs.random_booster_2" : "ui.shop.packs.random_booster_1";
    m_rarityTitle->GetObject().SetActive(false);
    m_cardRarityIcon->GetObject().SetActive(false);
    m_titleBuyInfo->SetColor(isBig ? RarityLook::Of(RarityLevel::Rare).color : Color());
    m_titleBuyInfo->SetText(ToUpperCase(Text(key + ".title")));
    m_descriptionBuyInfo->SetText(Text(key + ".description"));
    AnimateCard(m_scaleFactorRandomCard);
}

// Shows the first price above 0. The first price of a card is 0, for players who get it from a pack.
void BoosterCardReveal::SetupPriceTag()
{
    const auto& prices = m_product->prices;
    const auto price = std::ranges::find_if(prices, [](const CommercePrice& price) { return price.amount > 0; });
    m_productPriceIndex = price == prices.end() ? 0 : static_cast<size_t>(price - prices.begin());
    if (prices.empty()) return SetBuyable(false);
    m_price->SetText(std::to_string(prices[m_productPriceIndex].amount));
    m_currencyIcon->SetSprite(ProductLook::CurrencyIcon(prices[m_productPriceIndex].currency));
}

// While the button is disabled, it shows `m_disableButtonText` in place of the price.
void BoosterCardReveal::SetBuyable(bool buyable)
{
    m_buyButton->SetInteractable(buyable);
    m_price->GetObject().SetActive(buyable);
    m_currencyIcon->GetObject().SetActive(buyable);
}

// ---- buying ----

void BoosterCardReveal::OnBuyClicked()
{
    if (!m_buyButton->IsInteractable() || m_product->prices.empty() || m_viewController->IsDoubleClickPending()) return;
    const CommercePrice& price = m_product->prices[m_productPriceIndex];
    if (Purchases::CanAfford(price, /*count=*/1)) return PurchaseProduct(price);
    // Cards cost dust ("blue gems"), which no shop sells. So the popup only closes, and doesn't lead to the shop.
    OutOfCurrencyPopup::Instance()->SetupViewBlueGems(price.currency, /*navigateManually=*/true);
    NavigationManager::Instance()->Push(ViewNames::OutOfCurrencyPopup);
}

void BoosterCardReveal::PurchaseProduct(const CommercePrice& price)
{
    m_revealStarted = m_waitingForPurchase = true; // a pending purchase counts as a started reveal
    SetBuyable(false);
    m_timeout = CallLater(AnswerTimeout, [this] {
        m_mayLeave = true;
        m_descriptionBuyInfo->SetText(Text("ui.shop.booster_pack.waiting_hint"));
    });
    const auto onAnswer = [this, product = m_product, price](Purchases::Answer answer, const auto& awarded) {
        // Meanwhile the view may have been closed, or sell another card.
        if (!m_waitingForPurchase || m_product->name != product->name) return;
        StopWaiting();
        if (answer == Purchases::Answer::Bought) return PurchaseSucess(awarded);
        m_revealStarted = false;
        SetBuyable(true);
        OutOfCurrencyPopup::Instance()->Explain(answer, price.currency);
    };
    if (m_cellType == StoreCellType::RandomBooster)
        return Purchases::BuyDrawnCards(*m_product, price, WhileAlive(this, onAnswer));
    // Any other product is itself what the player gets.
    Purchases::Buy(*m_product, price, /*count=*/1,
                   WhileAlive(this, [onAnswer, product = m_product](Purchases::Answer answer) {
                       onAnswer(answer, std::vector<ItemWithProduct>{{std::make_shared<CommerceProduct>(*product), 1}});
                   }));
}

void BoosterCardReveal::StopWaiting()
{
    m_timeout.Stop();
    m_waitingForPurchase = m_mayLeave = false;
}

void BoosterCardReveal::PurchaseSucess(const std::vector<ItemWithProduct>& awarded)
{
    RevealCardEffect::Boosters boosters;
    for (const ItemWithProduct& item : awarded)
        if (const auto booster = item.product ? ProductLook::CardOf(*item.product) : nullptr)
            boosters.insert(boosters.end(), static_cast<size_t>(item.count), booster);
    if (boosters.empty()) { // the bundle held no card that this version of the game knows
        m_revealStarted = false;
        return Hide();
    }
    SceneObjectExtensions::CustomActivate(*m_buyInfo, false);
    m_flight.FlyBack(m_animationSpeed); // despite its name, the time of a flight in seconds
    // Cards that were drawn at random wait for a tap.
    const bool turnsByItself = m_cellType != StoreCellType::RandomBooster;
    Reveal(std::move(boosters), turnsByItself);
}

// Also darkens the background, whose texts would otherwise be seen among those of the card.
void BoosterCardReveal::Reveal(std::vector<std::shared_ptr<const Booster>> boosters, bool autoTurn)
{
    m_night->GetObject().SetActive(true);
    m_night->SetAlpha(0);
    AlphaTo(*m_night, 0.85f, 0.3f);
    m_cardEffect->ShowBoosterReveal(std::move(boosters), autoTurn);
}

// ---- showing and closing ----

void BoosterCardReveal::OnShown()
{
    m_isDismissable = true;
    if (!m_animateRevealOnShow || !m_booster) return;
    m_animateRevealOnShow = false;
    Reveal({m_booster}, /*autoTurn=*/true);
}

// Shows the next card of a reveal or, if there is none, closes the view. Does nothing while a card turns over, or in
// the first seconds of a purchase.
void BoosterCardReveal::BackgroundClicked()
{
    if (m_waitingForPurchase) {
        if (m_mayLeave) Hide();
    } else if (!m_revealStarted || m_cardEffect->IsRevealEffectFinished()) {
        Hide();
    } else if (m_cardEffect->IsCardRevealFinished()) {
        m_cardEffect->StartShowNextCard();
    }
}

void BoosterCardReveal::Hide()
{
    if (!m_isDismissable) return;
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

void BoosterCardReveal::OnWillHide()
{
    AlphaTo(*m_night, 0, 0.2f);
    m_flight.FlyBack(m_animationSpeed); // does nothing if the picture is back since the purchase
    if (m_revealStarted && !m_waitingForPurchase) m_cardEffect->AnimateRevealCardOut();
    StopWaiting();
}

// Flies the picture from the shop into this view.
void BoosterCardReveal::AnimateCard(float scale)
{
    if (m_objectToAnimate)
        m_flight.FlyTo(*m_objectToAnimate, m_cardPosition->GetLocalPosition(), scale, m_animationSpeed);
}
