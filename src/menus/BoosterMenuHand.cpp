/*
 * Fills a row of card slots from the selected hand that `BoosterHelper` keeps for the match type,
 * and answers questions about that hand. `Setup` stores the type, then `SetupSelectedBoosters`
 * makes the cards if needed and sets up each slot from its entry. `m_boosterCards`,
 * `m_boostersSelected` and the hand share the slot as their index. A card keeps its booster after
 * its slot is emptied, so the flags decide what counts as chosen. Taps on a card or its button
 * leave through `OnClickBooster`.
 */
#include "menus/BoosterMenuHand.h"

#include "menus/BoosterMenuCard.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "services/boosters/BoosterLoader.h"
#include "services/tournaments/TournamentMethods.h"
#include "ui/display/TWUtils.h"
#include "ui/layout/FixedLayout.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(BoosterMenuHand)

void BoosterMenuHand::Setup(BoosterSelectType selectType)
{
    m_selectType = selectType;
    SetupSelectedBoosters();
}

void BoosterMenuHand::SetupSelectedBoosters()
{
    MakeCards();
    std::vector<std::string>& hand = BoosterHelper::GetSelectedHand(m_selectType); // changed in place
    // Pads a short hand with empty names and cuts a long one, so that every slot has an entry to
    // read and clear.
    hand.resize(static_cast<size_t>(m_numberOfBoosterSlots));
    for (int slot = 0; slot < m_numberOfBoosterSlots; ++slot)
        SetUpSlot(slot, hand[static_cast<size_t>(slot)]);
    m_fixedLayout->RepositionChildren();
}

void BoosterMenuHand::MakeCards()
{
    const auto slots = static_cast<size_t>(m_numberOfBoosterSlots);
    // Later calls reuse the cards, so each listener below is added just once.
    if (m_boosterCards.size() == slots) return;
    m_boostersSelected.assign(slots, false);
    for (size_t slot = 0; slot < slots; ++slot) {
        SceneObject& object = SceneObject::Instantiate(*m_cardTemplate, &m_contentTransform->GetObject());
        if (m_menuOverlaySortingLayer) TWUtils::SetSortingLayerMenuOverlay(object);
        auto& card = *object.GetComponent<BoosterMenuCard>();
        card.OnClickBooster.Add(this, &BoosterMenuHand::CardClicked);
        m_boosterCards.emplace_back(card);
        // A tap on the slot's button counts as a tap on its card.
        if (slot < m_deselectButtons.size())
            if (auto* button = m_deselectButtons[slot]->GetComponent<ClickableItem>())
                button->OnClick.Add(this, [this, &card] { CardClicked(card); });
    }
}

// `booster` is the slot's entry in the selected hand. It is emptied if this version of the game doesn't know the card.
void BoosterMenuHand::SetUpSlot(int slot, std::string& booster)
{
    BoosterMenuCard& card = *m_boosterCards[static_cast<size_t>(slot)];
    const auto definition = booster.empty() ? nullptr : BoosterLoader::Instance()->GetBoosterWithName(booster);
    if (definition)
        card.SetUpAsOwned(definition, BoosterMenuCard::DisplayMode::Hand, slot);
    else
        booster.clear(); // an unknown card would block the slot for ever

    // Despite its name, this only sets the index, for filled slots, too.
    card.SetUpAsEmptyInHand(slot);
    // An empty slot's object stays active, as its frame must still be seen; only the content is
    // hidden.
    card.SetInvisible(!definition);
    SetSlotSelected(slot, definition != nullptr);
    card.GetObject().SetActive(true);
    card.UpdateOriginalScale(m_scale);
}

void BoosterMenuHand::SetSlotSelected(int slot, bool selected)
{
    const auto index = static_cast<size_t>(slot);
    m_boostersSelected[index] = selected;
    // There may be fewer buttons than slots, or none.
    if (index < m_deselectButtons.size()) m_deselectButtons[index]->SetActive(selected);
}

bool BoosterMenuHand::IsBoosterHandPlayable() const
{
    if (m_boosterCards.empty() || std::ranges::find(m_boostersSelected, false) != m_boostersSelected.end())
        return false;
    // Outside of tournaments no card is looked up. The test above has already turned away hands
    // with an unfilled slot, whose card may have no booster to dereference.
    return m_selectType != BoosterSelectType::Tournament ||
           std::ranges::none_of(m_boosterCards, [](const Ref<BoosterMenuCard>& card) {
               return TournamentMethods::IsBoosterLocked(*card->GetBooster());
           });
}

int BoosterMenuHand::GetCostOfHand() const
{
    int cost = 0;
    // With costs 3 and 4 and a third slot that was emptied, the sum is 7: the emptied card still
    // has its cost, but its flag is false.
    for (size_t slot = 0; slot < m_boosterCards.size(); ++slot)
        if (m_boostersSelected[slot] && m_boosterCards[slot]->GetBooster())
            cost += m_boosterCards[slot]->GetPowerCost();
    return cost;
}

// An emptied slot still has the card that lay there, so `m_boostersSelected` is checked, too.
BoosterMenuCard* BoosterMenuHand::GetCardMatching(std::string_view boosterId) const
{
    for (size_t slot = 0; slot < m_boosterCards.size(); ++slot) {
        const auto& booster = m_boosterCards[slot]->GetBooster();
        if (m_boostersSelected[slot] && booster && booster->boosterInternalName == boosterId)
            return m_boosterCards[slot].Get();
    }
    return nullptr;
}

BoosterMenuCard* BoosterMenuHand::GetCardWithIndex(int index) const
{
    return index < static_cast<int>(m_boosterCards.size()) ? m_boosterCards[static_cast<size_t>(index)].Get() : nullptr;
}

void BoosterMenuHand::WiggleCards()
{
    // With `NoSelection` the cards still wiggle, but no empty slot is marked.
    const bool isChoosing = m_selectType != BoosterSelectType::NoSelection;
    if (isChoosing)
        for (const Ref<BoosterMenuCard>& card : m_boosterCards)
            if (!card->GetBooster()) card->SetWiggleFrame(); // the slot has never had a card
    m_wiggle.Stop();
    m_wiggle = StartSequence(Wiggle());
}

Sequence BoosterMenuHand::Wiggle()
{
    constexpr float Speed = 15; // radians a second
    constexpr float Angle = 2;  // degrees

    // Runs until `m_wiggle` is stopped. The phase grows with the frame time, so the speed doesn't
    // depend on the frame rate: one swing to both sides takes 2π / 15, about 0.42 seconds.
    for (float phase = 0;; phase += Speed * Time::Delta()) {
        for (const Ref<BoosterMenuCard>& card : m_boosterCards)
            card->GetTransform().SetEulerAngles({0, 0, Angle * std::sin(phase)});
        co_await NextFrame();
    }
}

void BoosterMenuHand::StopWiggle()
{
    // The loop must end first, or it would overwrite the angle in each frame while the cards turn
    // back upright.
    m_wiggle.Stop();
    for (const Ref<BoosterMenuCard>& card : m_boosterCards)
        RotateLocalTo(card->GetTransform(), Vector3(0), 0.2f);
}
