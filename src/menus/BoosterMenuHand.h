#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/boosters/BoosterHelper.h"

#include <string_view>
#include <vector>

class BoosterMenuCard;
class FixedLayout;

// The three cards that the player has chosen for the next match, shown where they are chosen. It doesn't watch the
// stored hand: code that changes that must update this one, too.
class BoosterMenuHand : public Component {
public:
    Event<BoosterMenuCard&> OnClickBooster;

    void Setup(BoosterSelectType selectType);
    void SetupSelectedBoosters();
    void SetSlotSelected(int slot, bool selected);

    // Whether all slots are filled; in a tournament, with cards that the run still allows.
    bool IsBoosterHandPlayable() const;
    int GetCostOfHand() const;

    BoosterMenuCard* GetCardMatching(std::string_view boosterId) const; // null if there is none
    BoosterMenuCard* GetCardWithIndex(int index) const;
    void CardClicked(BoosterMenuCard& card) { OnClickBooster(card); }

    // While the player chooses which card to replace.
    void WiggleCards();
    void StopWiggle();

private:
    void MakeCards();
    void ShowSlot(int slot, std::string& booster);
    Sequence Wiggle();

    Ref<SceneObject> m_cardTemplate;
    Ref<Transform> m_contentTransform;
    Ref<FixedLayout> m_fixedLayout;
    int m_numberOfBoosterSlots = 3;
    float m_scale = 1.2f;
    bool m_menuOverlaySortingLayer = false;
    std::vector<Ref<SceneObject>> m_deselectButtons; // by slot

    std::vector<Ref<BoosterMenuCard>> m_boosterCards; // by slot
    std::vector<bool> m_boostersSelected;             // by slot
    BoosterSelectType m_selectType = BoosterSelectType::Classic;
    RunningSequence m_wiggle;
    PUBLISH(BoosterMenuHand, Component, m_cardTemplate, m_contentTransform, m_fixedLayout, m_numberOfBoosterSlots,
            m_scale, m_menuOverlaySortingLayer, m_deselectButtons)
};
