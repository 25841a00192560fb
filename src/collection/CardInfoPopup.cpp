#include "collection/CardInfoPopup.h"

#include "collection/DustPrice.h"
#include "menus/BoosterMenuCard.h"
#include "menus/BoosterMenuHand.h"
#include "menus/DustBalance.h"
#include "menus/FlyingIcons.h"
#include "menus/OutOfCurrencyPopup.h"
#include "menus/RarityLook.h"
#include "menus/ShopNavigation.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/commerce/CommerceCurrencyTypes.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/GameConfigMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

REGISTER_COMPONENT(CardInfoPopup)

using SceneObjectExtensions::CustomActivate;

// The debug menu sets "ForceUseButton".
bool CardInfoPopup::OffersAllCards()
{
    return !BuildEnvironment::Get_IsProduction() && Preferences::Current().Get("ForceUseButton", int64_t{0}) == 1;
}

void CardInfoPopup::OnStart()
{
    m_viewController->OnWillShow.Add(this, &CardInfoPopup::OnWillShow);
    m_viewController->OnShown.Add(this, &CardInfoPopup::ShowDuplicate);
    m_viewController->OnWillHide.Add(this, &CardInfoPopup::OnWillHide);
    m_useButtonUiItem->OnClick.Add(this, &CardInfoPopup::UseButtonClicked);
    m_duplicatesUiItem->OnClick.Add(this, &CardInfoPopup::SellDuplicates);
    m_tournamentRechargeUiItem->OnClick.Add(this, &CardInfoPopup::BuyTournamentRecharge);
    m_goToShopUIItem->OnClick.Add(this, &CardInfoPopup::GoToShopClicked);
}

void CardInfoPopup::Setup(BoosterMenuCard& card, BoosterSelectType selectType, BoosterMenuHand* hand,
                          bool showUseButton, bool forceHideUserButton)
{
    m_selectionType = selectType;
    m_boosterHand = hand;
    m_card = card;
    m_scrollRectBoosterView = card.GetComponentInParent<ScrollRectWithBounce>();
    m_booster = card.GetBooster();
    m_changeBoosterStarted = m_boosterSwaped = false; // both are about replacing a card of a full hand
    m_replaceHint->GetObject().SetActive(false);
    m_popup->SetActive(true); // it was hidden if the last card had to wait below a full hand
    ShowTexts();
    HideDuplicateContent();
    ShowOffers(showUseButton || OffersAllCards(), forceHideUserButton);
}

void CardInfoPopup::ShowTexts()
{
    m_title->SetText(ToUpperCase(Text(m_booster->NameLocalisationKey())));
    m_title->SetColor(RarityLook::Of(m_booster->rariry).color);
    RarityLook::Show(m_booster->rariry, Text(m_booster->RarityKey()), *m_cardRarityIcon, *m_rarity);
    m_description->SetText(Text(m_booster->DescriptionLocalisationKey()));
}

// Shows the one button that fits the card (use, recharge or go to the shop), or the level that unlocks the card.
// `showUseButton`: whether the player owns the card, or may use all cards.
void CardInfoPopup::ShowOffers(bool showUseButton, bool forceHideUserButton)
{
    const bool isTournament = m_selectionType == BoosterSelectType::Tournament;
    const bool isUsedUp = isTournament && TournamentMethods::IsBoosterLocked(*m_booster);
    const auto& hand = BoosterHelper::GetSelectedHand(m_selectionType);
    const bool isInHand = std::ranges::find(hand, m_booster->boosterInternalName) != hand.end();
    const bool isOwned = BoosterHelper::IsUserOwningBooster(m_booster->boosterInternalName);

    m_tournamentHintText->GetObject().SetActive(isTournament);
    m_useButtonDisplay->GetObject().SetActive(showUseButton && !forceHideUserButton && !isUsedUp &&
                                              m_selectionType != BoosterSelectType::NoSelection);
    m_useButtonDisplay->SetInteractable(!isInHand);
    m_tournamentRechargeButtonDisplay->GetObject().SetActive(false);
    if (isUsedUp) SetUpTournamentRecharge();

    // The list for classic matches holds only cards that can be chosen.
    const bool canBeChosen = m_selectionType == BoosterSelectType::Classic || (isTournament && showUseButton);
    const int unlockLevel = GameConfigMethods::GetLevelForLockedContent(m_booster->boosterInternalName);
    const auto player = UserMethods::Player();
    const bool unlocksLater = !canBeChosen && !isInHand && !isOwned && player && player->GetLevel() < unlockLevel;
    m_availableAtLevel->GetObject().SetActive(unlocksLater);
    if (unlocksLater)
        m_availableAtLevel->SetText(Text("ui.card_detail.available_in_shop_level", std::to_string(unlockLevel)));
    m_goToShopUIItem->GetObject().SetActive(!canBeChosen && !isOwned && !unlocksLater && !OffersAllCards());
}

void CardInfoPopup::UseButtonClicked()
{
    if (!m_useButtonDisplay->IsInteractable() || m_isAnimatingCard) return;
    OnSelectButtonClicked(*m_card); // an event: the panel below puts the card into the hand
}

void CardInfoPopup::ClosePopup()
{
    OnClosePopupEvent();
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

void CardInfoPopup::GoToShopClicked()
{
    OnGoToShop(); // an event; the next line opens the shop
    ShopNavigation::Open(ShopSection::Cards);
}

// ---- duplicates: copies beyond the first ----

void CardInfoPopup::SetUpDuplicateContent()
{
    m_product = CommerceMethods::GetBoosterProduct(m_booster->boosterInternalName);
    if (!m_product) return;
    const CommercePrice* price = DustPriceOf(*m_product);
    if (!price) return;
    m_dustPrice = price->amount; // what the player gets for one copy

    m_duplicateIndicatorText->SetText("x" + std::to_string(m_duplicates + 1));
    m_duplicateButtonText->SetText(
        ToUpperCase(Text("ui.sell_duplicates.button.title", std::to_string(m_dustPrice * m_duplicates))));
    m_duplicatesButtonDisplay->SetInteractable(true);
    m_dust->GetObject().SetActive(true);
    CustomActivate(*m_duplicateIndicator, true);
    CustomActivate(m_duplicatesButtonDisplay->GetObject(), true);
}

// Shows a grey copy that sticks out from behind the card, and the button that sells the duplicates.
void CardInfoPopup::ShowDuplicate()
{
    // `NoSelection`: the player looks at the collection, and chooses no hand.
    if (m_selectionType == BoosterSelectType::NoSelection && m_duplicates > 0) SetUpDuplicateContent();
    if (!m_duplicateIndicator->IsActiveSelf()) return; // there are no duplicates, or they can't be sold
    if (!m_duplicatedCard) {
        m_duplicatedCard = SceneObject::Instantiate(*m_cardTemplate, &GetObject()).GetComponent<BoosterMenuCard>();
        m_duplicatedCard->GetComponent<ClickableItem>()->SetEnabled(false);
        TWUtils::ChangeObjectsToMainPopupLayer(m_duplicatedCard->GetObject());
    }
    m_duplicatedCard->GetObject().SetActive(true);
    constexpr int NotInHand = -1;
    constexpr float BehindCard = -1; // z; the card itself lies nearer to the viewer
    // The copy is grey, like a card that the player doesn't own.
    m_duplicatedCard->SetUp(m_booster, /*isOwningBooster=*/false, BoosterMenuCard::DisplayMode::Popup, NotInHand,
                            /*showPowerLevel=*/false, /*showNewBadge=*/true);
    m_duplicatedCard->UpdateOriginalScale(m_scaleFactor);
    Transform& card = m_duplicatedCard->GetTransform();
    const Vector3 position(Vector2(m_cardPosition->GetLocalPosition()), BehindCard);
    card.SetLocalEulerAngles({0, 0, 0});
    card.SetLocalPosition(position);
    RotateLocalTo(card, m_rotationOfDuplicateCard, m_cardRotationAnimationDuration);
    MoveLocalTo(card, position + Vector3(m_duplicateCardOffset, 0), m_cardRotationAnimationDuration);
}

void CardInfoPopup::HideDuplicateContent()
{
    m_duplicateIndicator->SetActive(false);
    m_duplicatesButtonDisplay->GetObject().SetActive(false);
    m_dust->GetObject().SetActive(false);
    if (m_duplicatedCard) m_duplicatedCard->GetObject().SetActive(false);
}

// Hides the grey copy, the number of copies and the button. The balance of dust stays visible.
void CardInfoPopup::AnimateOutDuplicateContent()
{
    if (!m_duplicateIndicator->IsActiveSelf()) return;
    CustomActivate(*m_duplicateIndicator, false);
    CustomActivate(m_duplicatesButtonDisplay->GetObject(), false);
    if (m_duplicatedCard)
        ScaleTo(m_duplicatedCard->GetTransform(), 0, 0.2f).OnComplete([card = m_duplicatedCard] {
            if (card) card->GetObject().SetActive(false);
        });
}

void CardInfoPopup::SellDuplicates()
{
    if (!m_duplicatesButtonDisplay->IsInteractable() || m_viewController->IsDoubleClickPending()) return;
    m_duplicatesButtonDisplay->SetInteractable(false);
    CommerceMethods::ConsumeProduct(
        *m_product, m_duplicates, static_cast<int32_t>(CommerceCurrencyTypes::Dust),
        [popup = Ref(this), product = m_product, sold = m_duplicates](const auto& reply, const auto&) {
            if (!popup || popup->m_product != product) return; // the popup shows another card by now
            if (reply)
                popup->ShowSold(sold);
            else
                popup->m_duplicatesButtonDisplay->SetInteractable(true);
        });
}

void CardInfoPopup::ShowSold(int cards)
{
    constexpr int IconsPerCard = 10, MostIcons = 40;

    if (!GetObject().IsActive()) return;
    AnimateOutDuplicateContent();
    FlyingIcons{.icon = *m_dustTemplate, .amount = std::min(cards * IconsPerCard, MostIcons), .rotates = true}.Fly(
        GetObject(), m_duplicatesUiItem->GetTransform().GetPosition(), m_dust->GetTransform().GetPosition());
    Audio::Post("CURRENCY_GEM_START_FLYING");
}

// ---- cards that a tournament has used up ----

void CardInfoPopup::SetUpTournamentRecharge()
{
    const int price = TournamentMethods::CostOfRecharge(m_booster->rariry);
    if (price < 1) return; // the catalogue has no recharge for this rarity
    m_tournamentRechargeButtonText->SetText(
        ToUpperCase(Text("tournament.unlock_for.button.title", std::to_string(price))));
    m_tournamentRechargeButtonDisplay->SetInteractable(true);
    CustomActivate(m_tournamentRechargeButtonDisplay->GetObject(), true);
}

// Doesn't wait for the backend's answer: the card can be played at once.
void CardInfoPopup::BuyTournamentRecharge()
{
    if (!m_tournamentRechargeButtonDisplay->IsInteractable() || m_isAnimatingCard ||
        m_viewController->IsDoubleClickPending())
        return;
    if (!TournamentMethods::CanAffordRechargePurchase(*m_booster)) {
        const auto product = TournamentMethods::GetProductForBooster(m_booster->rariry);
        if (!product || product->prices.empty()) return;
        return OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney,
                                                       product->prices.front().currency);
    }
    m_tournamentRechargeButtonDisplay->SetInteractable(false);
    TournamentMethods::BuyRechargeProduct(*m_booster, [](Purchases::Answer answer) {
        // If the purchase has failed, says why.
        if (OutOfCurrencyPopup* popup = OutOfCurrencyPopup::Instance())
            popup->Explain(answer, static_cast<int>(CommerceCurrencyTypes::Coin));
    });
    OnBoosterRecharged();
}

void CardInfoPopup::OnBoosterRecharged()
{
    CustomActivate(m_tournamentRechargeButtonDisplay->GetObject(), false);
    m_card->SetOwningBooster(); // the card is no longer grey
    m_useButtonDisplay->SetInteractable(true);
    UseButtonClicked();           // whoever recharges a card wants to play it
    OnRechargePurchased(*m_card); // an event: the list then hides the price on the card
    if (m_selectionType == BoosterSelectType::NoSelection) ClosePopup();
}
