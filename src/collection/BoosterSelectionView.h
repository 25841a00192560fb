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

// The panel in which the player chooses three cards before a match, and sees how much energy they cost. It lies above
// the pages of the menus, and handles the back key in place of the page below.
//
//     selection.Show(BoosterSelectType::Tournament);
//     SceneObjectExtensions::CustomActivate(selection.GetObject(), true, 0.4f);
class BoosterSelectionView : public Component {
public:
    // Raised when the panel closes, unless a match begins.
    Event<BoosterSelectType> OnClose;

    // Prepares the panel. The caller then activates it, as above.
    void Show(BoosterSelectType selectType);
    void Leave() { Close(); } // doesn't store the hand, unlike the back key
    void Refresh();
    void RefreshRechargeLabels(std::string_view boosterId); // hides the price on a card that was recharged
    ScrollRectWithBounce& GetScrollRect() const { return *m_scrollArea; }
    SceneObject* GetFreezeTime() const; // the hand's third card, which is `freeze_time` for new players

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
    void HandleBackKeyOf(ViewController* page);
    void RefreshList();
    Row& GetOrAddRow(size_t index);
    void CardClicked(BoosterMenuCard& card);
    void SelectCardToggle(BoosterMenuCard& card, int slot);
    void EmptySlot(int slot);
    void OnBoosterHandCardClicked(BoosterMenuCard& card);
    void SwapInto(BoosterMenuCard& slotCard);
    void ShowCheckmarks();
    void ShowCardDescription(BoosterMenuCard& card);
    void OnSelectButtonBoosterClicked(BoosterMenuCard& card);
    bool IsScrolling() const;

    // ---- BoosterSelectionViewPlay.cpp: the play button and the back key ----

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
    void CheckHandAndUpdate();

    Ref<SceneObject> m_cardTemplate;
    Ref<SceneObject> m_rowTemplate; // the cell of one card
    float m_cardScale = 0.62f;
    Ref<LayoutController> m_boosterLayoutGrid;
    Ref<SceneObject> m_allBoostersTransform; // the cards of the list
    Ref<CardInfoPopup> m_cardDescriptionPopup;
    Ref<ScrollRectWithBounce> m_scrollArea;
    Ref<SceneObject> m_tabActivator;   // the tab bar, hidden while the panel is open
    Ref<ViewController> m_preGameView; // searches for an opponent
    Ref<ClickableItem> m_playButton;
    Ref<ClickableItem> m_backButton;
    Ref<ButtonStateDisplay> m_playButtonState;
    Ref<ViewController> m_outOfEnergy; // the popup that sells energy
    Ref<BoosterMenuHand> m_boosterHand;
    Ref<EnergyBar> m_energyBar;
    Ref<SlicedSprite> m_background;        // hides the page below; it stays a little longer than the panel
    Ref<TextMesh> m_totalEnergyPlayButton; // the cost of the hand
    Ref<Transform> m_energyIconPlayButton;
    Ref<SceneObject> m_powerOnPlay; // the energy's icon and number on the play button
    Ref<TextMesh> m_playButtonText;
    Ref<SceneObject> m_tournamentRules; // above the cards, in the list
    float m_tournamentRulesHeight = 450;
    std::string m_greenSpriteName = "green_cell_alone_gradient_background";

    BoosterSelectType m_selectionType = BoosterSelectType::Classic;
    std::vector<Row> m_rows; // includes inactive ones behind the first `m_rowsInUse`
    size_t m_rowsInUse = 0;
    int32_t m_cardsOwned = 0;          // as of the last time when the list was filled
    Ref<ViewController> m_backKeyView; // the page whose back key this panel handles
    RunningSequence m_refresh;
    RunningSequence m_energyAnimation;
    bool m_isSwapingCards = false; // the hand is full, and the player chooses which card to replace
    bool m_playClicked = false;    // a match is about to begin, or the panel closes: taps do nothing
    PUBLISH(BoosterSelectionView, Component, m_cardTemplate, m_rowTemplate, m_cardScale, m_boosterLayoutGrid,
            m_allBoostersTransform, m_cardDescriptionPopup, m_scrollArea, m_tabActivator, m_preGameView, m_playButton,
            m_backButton, m_playButtonState, m_outOfEnergy, m_boosterHand, m_energyBar, m_background,
            m_totalEnergyPlayButton, m_energyIconPlayButton, m_powerOnPlay, m_playButtonText, m_tournamentRules,
            m_tournamentRulesHeight, m_greenSpriteName)
};
