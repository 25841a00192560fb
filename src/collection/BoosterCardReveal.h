#pragma once

#include "collection/ItemFlight.h"
#include "menus/StoreCell.h"
#include "platform/objects/Component.h"
#include "services/commerce/Purchases.h"

#include <memory>
#include <vector>

class ButtonStateDisplay;
class ClickableItem;
class RevealCardEffect;
class SceneObject;
class SlicedSprite;
class Sprite;
class TextMesh;
class ViewController;

// The view that sells a single card of the shop, and turns the card over once it is bought. The picture of the card
// flies from its cell in the shop into this view, and back when the view closes.
//
//     reveal.SetupView(cell.GetCellType(), cell.GetProduct(), cell.GetBooster(), &card.GetObject());
//     NavigationManager::Instance()->Push(reveal.GetViewController());
class BoosterCardReveal : public Component {
public:
    // `booster`: the card if it is a daily one; null for a random card. `objectToAnimate`: the picture that flies in;
    // may be null.
    void SetupView(StoreCellType cellType, CommerceMethods::Product product, std::shared_ptr<const Booster> booster,
                   SceneObject* objectToAnimate);
    // Call this after `SetupView` for a card that the player owns already: the view offers nothing, and turns the card
    // over at once.
    void ShowDirectly(std::shared_ptr<const Booster> booster);

    ViewController& GetViewController() const { return *m_viewController; }
    // Whether the picture isn't back in the shop yet.
    bool HoldsPicture() const { return m_flight.IsAway(); }
    void SetDismissable(bool canBeClosed) { m_isDismissable = canBeClosed; }
    RevealCardEffect& GetRevealCardEffect() const { return *m_cardEffect; }

protected:
    void OnStart() override;

private:
    // ---- buying ----

    void OnWillShow();
    void ShowDailyCard();
    void ShowRandomCard();
    void SetUpBuyTitleColor();
    void SetupPriceTag();
    void SetBuyable(bool buyable);
    void OnBuyClicked();
    void PurchaseProduct(const CommercePrice& price);
    void StopWaiting();
    void PurchaseSucess(const std::vector<ItemWithProduct>& awarded);

    // ---- showing and closing ----

    void OnShown();
    void Reveal(std::vector<std::shared_ptr<const Booster>> boosters, bool autoTurn);
    void OnWillHide();
    void BackgroundClicked();
    void Hide();
    void AnimateCard(float scale);

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_blocker; // the background
    Ref<SceneObject> m_buyInfo;   // the offer
    Ref<SceneObject> m_infoBox;   // describes the card that was turned over
    Ref<SlicedSprite> m_night;    // darkens the background while a card is turned over
    Ref<TextMesh> m_titleBuyInfo;
    Ref<TextMesh> m_rarityTitle;
    Ref<TextMesh> m_descriptionBuyInfo;
    Ref<Sprite> m_cardRarityIcon;
    Ref<Transform> m_cardPosition; // where the picture lies in this view
    Ref<ClickableItem> m_buyButtonUiItem;
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<TextMesh> m_price;
    Ref<Sprite> m_currencyIcon;
    Ref<TextMesh> m_disableButtonText; // replaces the price while the button is disabled
    Ref<RevealCardEffect> m_cardEffect;
    float m_animationSpeed = 0.3f;       // seconds for a flight of the picture
    float m_scaleFactorDailyCard = 1.8f; // of the picture in this view
    float m_scaleFactorRandomCard = 1;

    StoreCellType m_cellType = StoreCellType::DailyCard;
    CommerceMethods::Product m_product;
    size_t m_productPriceIndex = 0; // of the price that the player pays
    std::shared_ptr<const Booster> m_booster;
    Ref<SceneObject> m_objectToAnimate;
    ItemFlight m_flight;          // of `m_objectToAnimate`
    bool m_revealStarted = false; // a card is being shown, or its purchase is pending
    bool m_waitingForPurchase = false;
    bool m_mayLeave = false;            // the purchase has been pending for so long that the player may close the view
    RunningSequence m_timeout;          // sets `m_mayLeave`
    bool m_isDismissable = false;       // set once the view has been shown completely
    bool m_animateRevealOnShow = false; // see `ShowDirectly`
    PUBLISH(BoosterCardReveal, Component, m_viewController, m_blocker, m_buyInfo, m_infoBox, m_night, m_titleBuyInfo,
            m_rarityTitle, m_descriptionBuyInfo, m_cardRarityIcon, m_cardPosition, m_buyButtonUiItem, m_buyButton,
            m_price, m_currencyIcon, m_disableButtonText, m_cardEffect, m_animationSpeed, m_scaleFactorDailyCard,
            m_scaleFactorRandomCard)
};
