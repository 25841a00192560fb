#pragma once

#include "collection/ItemFlight.h"
#include "menus/StoreCell.h"
#include "platform/motion/Ease.h"
#include "platform/objects/Singleton.h"
#include "services/commerce/Purchases.h"

#include <functional>
#include <memory>
#include <vector>

class BoosterInfoBox;
class BoosterMenuCard;
class BoosterPack;
class ButtonStateDisplay;
class ClickableItem;
class FullScreenBlur2;
class PackCards;
class RevealCardEffect;
class SlicedSprite;
class Sprite;
class TextMesh;
class ViewController;
struct Booster;

// The view in which the player buys and opens a pack. The pack bursts and deals nine cards. The player picks one of
// them, and then keeps it or pays for another pick. Set it up, then push its view:
//
//     BoosterPackOpen::Instance()->SetupView(StoreCellType::BoosterPack, product, /*booster=*/nullptr, *m_pack);
//     NavigationManager::Instance()->Push(BoosterPackOpen::Instance()->GetViewController());
//
// The player can always leave, and never loses what is paid for:
// - Before the payment, a tap beside the pack closes the view.
// - If the backend's answer takes long, the player can close the view, which reopens once the pack can be opened.
// - If the player leaves after picking a card, the card is kept.
// - Until a card is kept, a tap on any other pack continues with this one, and so does the next start of the game.
class BoosterPackOpen : public Singleton<BoosterPackOpen> {
public:
    using Product = CommerceMethods::Product;
    using Definition = std::shared_ptr<const Booster>;

    // The animation of the opening pack has ended. Handlers are removed after the call.
    Event<> OnPackAnimationDone;
    Event<> OnPackOrdered; // the purchase is stored, and will be sent even if the game is closed
    // The picked card has been turned over and is described, and the player can keep it.
    Event<const Definition&> OnCardCardOpenFinished;
    Event<const CommerceProduct&> OnKeepCardClicked;

    // `objectToAnimate`: the pack of the calling screen, made of the template `booster_pack`, which flies into the view
    // and back; `activatePackOnClose`: whether it is visible after that. `booster` isn't used. A pack that costs
    // nothing is opened at once.
    void SetupView(StoreCellType cellType, Product product, Definition booster, SceneObject& objectToAnimate,
                   bool activatePackOnClose = true);
    ViewController& GetViewController() const { return *m_viewController; }
    // In the tutorial, each pick gives one of the three cards that the tutorial explains, and there is no second pick.
    void SetTutorialMode(bool tutorial) { m_tutorialMode = tutorial; }
    void SetDismissable(bool canBeClosed) { m_isDismissable = canBeClosed; }

protected:
    void OnStart() override;
    void OnDisable() override { ShowMainCamera(); }

private:
    enum class Stage {
        Offered,  // the pack isn't paid for yet, or the last one is finished
        Paying,   // waits for the backend's answer to the purchase of the pack, or of another pick
        Paid,     // the pack opens, or the cards are dealt again
        Dealt,    // the cards lie face down, and the player can pick one
        Picked,   // the picked card turns over
        Deciding, // the player can keep the picked card, or pay for another pick
        Keeping,  // waits for the backend's answer to keeping the card
        Kept,     // the view closes
    };

    void OnWillShow();
    void OnShown();
    void OnWillHide();
    void Enter(Stage stage);
    void Resume();
    void ResumeOrReopen();
    void ReopenWhenIdle();
    void OnClosed();
    void Reset();
    void OnBack();
    void BackgroundClicked();
    void Hide();
    bool IsShown() const; // also while another view covers this one
    void ShowMainCamera();

    // ---- the pack ----

    BoosterPack* GetPack() const;
    void FadePackLight(float alpha) const;
    Tween FlyPackIn();
    void FlyPackBack();
    void AnimatePackOpen();
    Sequence WaitForAnimationComplete();

    // ---- buying ----

    void ShowOffer();
    static CommercePrice PriceOf(const CommerceProduct& product);
    bool IsFree() const { return PriceOf(*m_product).amount <= 0; }
    static void SetupPriceTag(const CommerceProduct& product, TextMesh& price, Sprite& icon);
    void OnBuyClicked();
    void PurchasePack();
    void OnPackAnswered(Purchases::Answer answer);
    void AllowLeavingAfterTimeout();
    void FinishEarlierPack();
    static void Explain(Purchases::Answer refusal, const CommerceProduct& product);

    // ---- the cards ----

    void SpawnCardsFromPack(BoosterPack* pack);
    void OnCardClicked(RevealCardEffect& card);
    void ShowPicked();
    void ShowInfo();
    void ShowKeepBar(const Booster& booster, bool isDuplicate);
    void FitToKeepText();
    void HideInfo();
    int CountEarlierPicks() const;
    void OfferRepick();
    void OnKeepClicked();
    void Keep();
    void OnKeepAnswered(Purchases::Answer answer, const CommerceProduct& product);
    Sequence AnimateOut();
    static void SellIfDuplicate(const CommerceProduct& product, const Booster& booster);
    void OnRespinnClicked();
    void OnRepickAnswered(Purchases::Answer answer, const CommerceProduct& product);
    Sequence DealAgain();
    void SetKeepBarInteractable(bool interactable);

    // ---- buying gems for another pick ----

    void SetupGemRefill();
    void OpenGemRefill();
    void GemsClosed();
    Sequence ShowGemRefillAnimation();
    Sequence HideGemRefillAnimation();
    Sequence ScaleGemRefill(float scale, Ease ease);
    void EndGemRefill();
    void BuyGems(StoreCell& cell);

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_blocker;          // the background
    Ref<FullScreenBlur2> m_backgroundBlur; // may be missing
    Ref<Transform> m_cardPosition;         // where the pack lies
    Ref<PackCards> m_cards;

    Ref<SceneObject> m_ownPack;     // for an unfinished pack, which no other screen provides
    Ref<SceneObject> m_waitingHint; // says that the player can close the view and come back
    Ref<SceneObject> m_buyInfo;     // the offer of the pack
    Ref<ClickableItem> m_buyButtonUiItem;
    Ref<ButtonStateDisplay> m_buyButton;
    Ref<TextMesh> m_titleBuyInfo, m_descriptionBuyInfo, m_price, m_disableButtonText;
    Ref<Sprite> m_currencyIcon;

    Ref<BoosterInfoBox> m_infoBox;
    // The bar with the buttons for the picked card. "Respinn" is another pick, a "blue gem" is dust.
    Ref<SceneObject> m_respinnNode, m_respinnButtonNode;
    Ref<ButtonStateDisplay> m_keepButton, m_respinnButton;
    Ref<ClickableItem> m_keepButtonUiItem, m_respinnButtonUiItem;
    Ref<TextMesh> m_keepText;
    Ref<Sprite> m_keepBlueGemIcon;
    Ref<SlicedSprite> m_keepTextBackground;
    Ref<BoosterMenuCard> m_keepCard;
    Ref<TextMesh> m_respinnPrice;
    Ref<Sprite> m_respinnCurrencyIcon;

    Ref<SceneObject> m_buyGems; // the offer of gems
    Ref<ClickableItem> m_buyGemsBackgroundUIItem;
    Ref<TextMesh> m_buyGemsTitle;
    Ref<Transform> m_buyGemsTitleDefaultPosition;
    std::vector<Ref<StoreCell>> m_buyGemsStoreCells;

    Ref<SceneObject> m_objectToAnimate; // see `SetupView`
    ItemFlight m_flight;                // of `m_objectToAnimate`
    bool m_activatePackOnClose = true;
    Product m_product;
    StoreCellType m_cellType = StoreCellType::BoosterPack;
    Product m_currentRepickProduct; // the price of another pick
    Definition m_revealedBooster;   // the picked card
    size_t m_activeGemCells = 0;    // how many of `m_buyGemsStoreCells` are shown
    Ref<SceneObject> m_mainCamera;  // set while it is switched off, since a blurred picture replaces what it sees
    Stage m_stage = Stage::Offered;
    RunningSequence m_timeout; // sets `m_mayLeave`
    RunningSequence m_opening; // of the pack
    RunningSequence m_showing; // of the picked card
    bool m_mayLeave = false;   // the player can close the view although the pack is unfinished
    bool m_tutorialMode = false;
    bool m_isDismissable = false; // set once the view has been shown completely
    bool m_refillGemsVisible = false;
    PUBLISH(BoosterPackOpen, Singleton<BoosterPackOpen>, m_viewController, m_blocker, m_backgroundBlur, m_cardPosition,
            m_cards, m_ownPack, m_waitingHint, m_buyInfo, m_buyButtonUiItem, m_buyButton, m_titleBuyInfo,
            m_descriptionBuyInfo, m_price, m_disableButtonText, m_currencyIcon, m_infoBox, m_respinnNode,
            m_respinnButtonNode, m_keepButton, m_respinnButton, m_keepButtonUiItem, m_respinnButtonUiItem, m_keepText,
            m_keepBlueGemIcon, m_keepTextBackground, m_keepCard, m_respinnPrice, m_respinnCurrencyIcon, m_buyGems,
            m_buyGemsBackgroundUIItem, m_buyGemsTitle, m_buyGemsTitleDefaultPosition, m_buyGemsStoreCells)
};
