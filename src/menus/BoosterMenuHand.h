#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/boosters/BoosterHelper.h"

#include <string_view>
#include <vector>

class BoosterMenuCard;
class FixedLayout;

// The slots for the three cards of the next match, on the screens where the player chooses them. Call
// `SetupSelectedBoosters` after changing the list that `BoosterHelper::GetSelectedHand` returns.
class BoosterMenuHand : public Component {
public:
    Event<BoosterMenuCard&> OnClickBooster;

    void Setup(BoosterSelectType selectType); // shows the hand that is being chosen for this type of match
    void SetupSelectedBoosters();
    // `selected`: whether a card is chosen for the slot. If so, its button to remove the card is shown.
    void SetSlotSelected(int slot, bool selected);

    // Whether all slots are filled. In a tournament, also whether the run still allows all of these cards.
    bool IsBoosterHandPlayable() const;
    int GetCostOfHand() const; // in energy

    BoosterMenuCard* GetCardMatching(std::string_view boosterId) const; // null if the hand doesn't have it
    BoosterMenuCard* GetCardWithIndex(int index) const;                 // null if there is no such slot
    void CardClicked(BoosterMenuCard& card) { OnClickBooster(card); }

    // The cards wiggle while the player chooses which one to replace.
    void WiggleCards();
    void StopWiggle();

private:
    void MakeCards();
    void SetUpSlot(int slot, std::string& booster);
    Sequence Wiggle();

    Ref<SceneObject> m_cardTemplate;
    Ref<Transform> m_contentTransform;
    Ref<FixedLayout> m_fixedLayout;
    int m_numberOfBoosterSlots = 3;
    float m_scale = 1.2f;
    bool m_menuOverlaySortingLayer = false;          // draws the cards above the rest of the menus
    std::vector<Ref<SceneObject>> m_deselectButtons; // by slot; each removes its card from the hand

    std::vector<Ref<BoosterMenuCard>> m_boosterCards; // by slot
    std::vector<bool> m_boostersSelected;             // by slot: whether a card is chosen for it
    BoosterSelectType m_selectType = BoosterSelectType::Classic;
    RunningSequence m_wiggle;
    PUBLISH(BoosterMenuHand, Component, m_cardTemplate, m_contentTransform, m_fixedLayout, m_numberOfBoosterSlots,
            m_scale, m_menuOverlaySortingLayer, m_deselectButtons)
};
