#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/boosters/BoosterHelper.h"

#include <string_view>
#include <vector>

class BoosterListNode;
class BoosterMenuCard;
class BoosterMenuHand;
class ButtonStateDisplay;
class CardInfoPopup;
class ClickableItem;
class EnergyBar;
class LayoutController;
class PreGameView;
class SceneObject;
class ScrollRectWithBounce;
class SlicedSprite;
class TextMesh;
class ViewController;

// Between the play button and the match the player chooses three cards, and sees what they cost. A panel above the
// pages of the menus: it borrows the back key of the page below.
//
//     selection.Show(BoosterSelectType::Tournament);
//     SceneObjectExtensions::CustomActivate(selection.GetObject(), true, 0.4f);
class BoosterSelectionView : public Component {
public:
    // The player has gone back, or to the shop.
    Event<BoosterSelectType> OnClose;

    void Show(BoosterSelectType selectType);
    void Leave() { Close(); }
    void Refresh();
    void RefreshRechargeLabels(std::string_view boosterId);
    ScrollRectWithBounce& GetScrollRect() const { return *m_scrollArea; }
    SceneObject* GetFreezeTime() const; // the third card of the hand

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    using Hand = std::vector<std::string>;
    struct Row {
        Ref<BoosterListNode> cell;
        Ref<BoosterMenuCard> card;
    };

    // ---- BoosterSelectionView.cpp: the cards ----

    Hand& GetHand() const { return BoosterHelper::GetSelectedHand(m_selectionType); }
    void BorrowBackKey(ViewController* page);
    void RefreshList();
    Row& GetRow(size_t index);
    void CardClicked(BoosterMenuCard& card);
    void SelectCardToggle(BoosterMenuCard& card, int slot);
    void EmptySlot(int slot);
    void OnBoosterHandCardClicked(BoosterMenuCard& card);
    void SwapInto(BoosterMenuCard& slotCard);
    void ShowCheckmarks();
    void ShowCardDescription(BoosterMenuCard& card);
    void OnSelectButtonBoosterClicked(BoosterMenuCard& card);
    bool IsScrolling() const;

    // ---- BoosterSelectionViewPlay.cpp: into the match, or back ----

    void RefreshPlayButton();
    void OnPlay();
    void PlayClassic();
    void OfferEnergy();
    Sequence DrawEnergyAndPlay();
    void PushPreGameView();
    void OnPreGameCancelled();
    void OnWillHideModal(ViewController& popup);
    void OnBack();
    void LeaveToShop();
    void Close();
    void CheckHandAndUpdate() const;

    Ref<SceneObject> m_cardTemplate;
    Ref<SceneObject> m_rowTemplate;
    float m_cardScale = 0.62f;
    Ref<LayoutController> m_boosterLayoutGrid;
    Ref<SceneObject> m_allBoostersTransform;
    Ref<CardInfoPopup> m_cardDescriptionPopup;
    Ref<ScrollRectWithBounce> m_scrollArea;
    Ref<SceneObject> m_tabActivator;
    Ref<ViewController> m_preGameView;
    Ref<ClickableItem> m_playButton;
    Ref<ClickableItem> m_backButton;
    Ref<ButtonStateDisplay> m_playButtonState;
    Ref<ViewController> m_outOfEnergy;
    Ref<BoosterMenuHand> m_boosterHand;
    Ref<EnergyBar> m_energyBar;
    Ref<SlicedSprite> m_background; // hides the page below; it stays a little longer than the panel
    Ref<TextMesh> m_totalEnergyPlayButton;
    Ref<Transform> m_energyIconPlayButton;
    Ref<SceneObject> m_powerOnPlay; // icon and number
    Ref<TextMesh> m_playButtonText;
    Ref<SceneObject> m_tournamentRules; // above the cards, in the list
    float m_tournamentRulesHeight = 450;
    std::string m_greenSpriteName = "green_cell_alone_gradient_background";

    BoosterSelectType m_selectionType = BoosterSelectType::Classic;
    std::vector<Row> m_rows; // made so far
    size_t m_rowsInUse = 0;
    int32_t m_cardsOwned = 0; // when the list was made
    Ref<ViewController> m_backKeyView;
    RunningSequence m_refresh;
    RunningSequence m_drawing;
    bool m_isSwapingCards = false; // the hand is full, and the player chooses which card to replace
    bool m_playClicked = false;    // on the way into the match
    PUBLISH(BoosterSelectionView, Component, m_cardTemplate, m_rowTemplate, m_cardScale, m_boosterLayoutGrid,
            m_allBoostersTransform, m_cardDescriptionPopup, m_scrollArea, m_tabActivator, m_preGameView, m_playButton,
            m_backButton, m_playButtonState, m_outOfEnergy, m_boosterHand, m_energyBar, m_background,
            m_totalEnergyPlayButton, m_energyIconPlayButton, m_powerOnPlay, m_playButtonText, m_tournamentRules,
            m_tournamentRulesHeight, m_greenSpriteName)
};
