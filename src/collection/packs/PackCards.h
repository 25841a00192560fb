#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <memory>
#include <vector>

class BoosterPack;
class RevealCardEffect;
struct Booster;

// The cards that a pack has dealt, and their movements: out of the pack, around the picked card, and together and apart
// again when the player pays for another pick.
class PackCards : public Component {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Definitions = std::vector<Definition>;

    static constexpr int Slots = 9;

    Event<RevealCardEffect&> OnCardClicked;
    Event<> OnPickedOpen; // the picked card has been turned over

    size_t GetCount() const { return m_cards.size(); }
    RevealCardEffect* GetPicked() const { return m_selectedCardToReveal.Get(); }

    // Deals the cards face down. If `pack` is null, they come from the middle.
    void Deal(const Definitions& boosters, const BoosterPack* pack);
    // Shows the picked card when the others are no longer there.
    void ShowAlone(const Definition& booster);
    // Makes `card`, which lies face down, show `booster` once it is turned. If another card has `booster`, the two
    // cards are exchanged.
    void SetHiddenBooster(RevealCardEffect& card, const Definition& booster);
    void Pick(RevealCardEffect& card);
    // Turns the other cards over, too, and arranges them around the picked one.
    Sequence ShowAroundPicked();
    void Pulse(RevealCardEffect& card); // shrinks the card for a moment, in answer to a tap
    // Discards the picked card, shuffles the others and deals them face down.
    Sequence DealAgain();
    // Moves the cards into their slots, in their present order. The slots of discarded cards stay empty.
    void Spread();
    // Moves the picked card to the tab of the collection, and hides the others.
    void SendPickedToCollection();
    void Clear();

private:
    RevealCardEffect& AddCard(int slot, const Definition& booster);
    Vector3 PositionOf(int slot) const;
    float GetNarrowScreenScale() const;
    static Sequence Gather(RevealCardEffect& card, float delay, float z);
    Sequence Settle(RevealCardEffect& card, int slot, float delay) const;

    Ref<RevealCardEffect> m_revealTemplate;
    std::vector<Ref<RevealCardEffect>> m_cards; // in the order of their slots, except while they are shuffled
    std::vector<int> m_discardedCardSlots;
    Ref<RevealCardEffect> m_selectedCardToReveal;
    PUBLISH(PackCards, Component, m_revealTemplate)
};
