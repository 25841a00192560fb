#pragma once

#include "collection/ItemFlight.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceMethods.h"

#include <memory>

class BoosterMenuCard;
class BoosterMenuHand;
class ButtonStateDisplay;
class ClickableItem;
class DustBalance;
class SceneObject;
class ScrollRectWithBounce;
class Sprite;
class TextMesh;
class ViewController;

// The popup that says what a card does. Depending on where the player has tapped the card, it also offers to choose the
// card for a match, to recharge it in a tournament, to sell its duplicates, or to go to the shop. The tapped card
// itself flies into the popup, and back to its list when the popup closes.
//
//     popup.Setup(card, BoosterSelectType::Classic, &hand, isOwned, forceHideUseButton);
//     NavigationManager::Instance()->Push(popup.GetViewController());
class CardInfoPopup : public Component {
public:
    Event<> OnClosePopupEvent;
    Event<> OnBoosterSwapedFinished; // the card has replaced another one in the hand
    Event<> OnGoToShop;
    Event<> OnAnimateCardBackDown;                 // the card starts to fly back to its list
    Event<BoosterMenuCard&> OnSelectButtonClicked; // the player wants to choose the card for a match
    Event<BoosterMenuCard&> OnRechargePurchased;

    // `hand`: the hand that the player is choosing; null elsewhere. `showUseButton`: whether the player owns the card.
    // `forceHideUserButton`: hides the button that chooses the card for a match, even if the player owns the card.
    void Setup(BoosterMenuCard& card, BoosterSelectType selectType, BoosterMenuHand* hand, bool showUseButton,
               bool forceHideUserButton);
    ViewController& GetViewController() const { return *m_viewController; }
    void ClosePopup();

    // For a full hand: the popup's card waits below the hand until the player taps the card that is to be replaced.
    void AnimateCardDownForSwapBegin();
    // Moves the waiting card into the slot of `cardToRemoveFromHand`, then closes the popup.
    void AnimateSwapCards(BoosterMenuCard& cardToRemoveFromHand);

    const std::shared_ptr<const Booster>& GetBooster() const { return m_booster; }
    bool IsAnimatingSwap() const { return m_isAnimatingSwap; }
    bool IsAnimatingCard() const { return m_isAnimatingCard; }
    // Whether the card waits, or has waited, below a full hand.
    bool ChangeBoosterStarted() const { return m_changeBoosterStarted; }
    // Whether the tapped card is away from its list. Meanwhile the list must not change its cards.
    bool HoldsCard() const { return m_flight.IsAway(); }

    // Whether players can choose every card, even if they don't own it: a setting of the debug menu, ignored in
    // production.
    static bool OffersAllCards();

protected:
    void OnStart() override;

private:
    // ---- CardInfoPopup.cpp: texts and buttons ----

    void ShowTexts();
    void ShowOffers(bool showUseButton, bool forceHideUserButton);
    void SetUpTournamentRecharge();
    void SetUpDuplicateContent();
    void ShowDuplicate();
    void HideDuplicateContent();
    void AnimateOutDuplicateContent();
    void SellDuplicates();
    void ShowSold(int cards);
    void UseButtonClicked();
    void BuyTournamentRecharge();
    void OnBoosterRecharged();
    void GoToShopClicked();

    // ---- CardInfoPopupFlight.cpp: movements of the card ----

    void OnWillShow();
    void OnWillHide();
    void FlyCardIn();
    void AnimateCardBack();
    void PutCardBack();
    void OnCardSwapAnimationFinished(BoosterMenuCard& slotCard);
    void BringHandToFront();
    void SendHandToBack();

    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_popup;      // everything but the tapped card
    Ref<Transform> m_cardPosition; // where the tapped card lies in the popup
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_rarity;
    Ref<TextMesh> m_description;
    Ref<Sprite> m_cardRarityIcon;
    Ref<TextMesh> m_replaceHint; // asks which card of a full hand to replace
    Ref<TextMesh> m_availableAtLevel;
    Ref<TextMesh> m_tournamentHintText;
    Ref<ClickableItem> m_useButtonUiItem;
    Ref<ButtonStateDisplay> m_useButtonDisplay;
    Ref<ClickableItem> m_tournamentRechargeUiItem;
    Ref<ButtonStateDisplay> m_tournamentRechargeButtonDisplay;
    Ref<TextMesh> m_tournamentRechargeButtonText;
    Ref<ClickableItem> m_goToShopUIItem;

    Ref<SceneObject> m_duplicateIndicator; // shows how many copies the player owns
    Ref<TextMesh> m_duplicateIndicatorText;
    Ref<ClickableItem> m_duplicatesUiItem;
    Ref<ButtonStateDisplay> m_duplicatesButtonDisplay;
    Ref<TextMesh> m_duplicateButtonText;
    Ref<DustBalance> m_dust;
    Ref<SceneObject> m_dustTemplate; // the icon that flies from the button into the balance
    Ref<SceneObject> m_cardTemplate; // for `m_duplicatedCard`
    Vector3 m_rotationOfDuplicateCard{0, 0, 8};
    Vector2 m_duplicateCardOffset{-24, 6};
    float m_cardRotationAnimationDuration = 0.3f;

    float m_animationSpeed = 0.3f; // seconds for a flight of the card
    float m_scaleFactor = 1.8f;    // of the card in the popup
    float m_waitingScale = 1.5f;   // of a card that waits below a full hand
    float m_waitingDepth = 400;    // how far such a card moves down

    BoosterSelectType m_selectionType = BoosterSelectType::NoSelection;
    Ref<BoosterMenuCard> m_card;
    ItemFlight m_flight; // of `m_card`
    std::shared_ptr<const Booster> m_booster;
    Ref<BoosterMenuHand> m_boosterHand;
    Ref<ScrollRectWithBounce> m_scrollRectBoosterView; // the list of `m_card`; null outside a list
    CommerceMethods::Product m_product;
    int64_t m_dustPrice = 0;               // what the player gets for one duplicate
    int m_duplicates = 0;                  // copies beyond the first
    Ref<BoosterMenuCard> m_duplicatedCard; // the grey copy behind the card
    bool m_changeBoosterStarted = false;   // see `ChangeBoosterStarted`
    bool m_boosterSwaped = false;          // the card has replaced another one in the hand
    bool m_isAnimatingSwap = false;
    bool m_isAnimatingCard = false;
    PUBLISH(CardInfoPopup, Component, m_viewController, m_popup, m_cardPosition, m_title, m_rarity, m_description,
            m_cardRarityIcon, m_replaceHint, m_availableAtLevel, m_tournamentHintText, m_useButtonUiItem,
            m_useButtonDisplay, m_tournamentRechargeUiItem, m_tournamentRechargeButtonDisplay,
            m_tournamentRechargeButtonText, m_goToShopUIItem, m_duplicateIndicator, m_duplicateIndicatorText,
            m_duplicatesUiItem, m_duplicatesButtonDisplay, m_duplicateButtonText, m_dust, m_dustTemplate,
            m_cardTemplate, m_rotationOfDuplicateCard, m_duplicateCardOffset, m_cardRotationAnimationDuration,
            m_animationSpeed, m_scaleFactor, m_waitingScale, m_waitingDepth)
};
