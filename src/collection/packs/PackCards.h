#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

#include <memory>
#include <vector>

class BoosterPack;
class RevealCardEffect;
struct Booster;

// The cards that a pack has dealt, and how they move: out of the pack, around the one that was picked, and together and
// out again when the player picks anew.
class PackCards : public Component {
public:
    using Definition = std::shared_ptr<const Booster>;
    using Definitions = std::vector<Definition>;

    static constexpr int Slots = 9;

    Event<RevealCardEffect&> OnCardClicked;
    Event<> OnPickedOpen; // the picked card has been turned

    size_t GetCount() const { return m_cards.size(); }
    RevealCardEffect* GetPicked() const { return m_selectedCardToReveal.Get(); }

    // Face down. Without a pack they come from the middle.
    void Deal(const Definitions& boosters, const BoosterPack* pack);
    // Shows the picked card when the others are no longer there.
    void ShowAlone(const Definition& booster);
    // Puts `booster` under a card that lies face down. If another card had it, that one gets the first one's.
    void SetHiddenBooster(RevealCardEffect& card, const Definition& booster);
    void Pick(RevealCardEffect& card);
    // The others show what they would have been, and make room.
    Sequence ShowAroundPicked();
    void Pulse(RevealCardEffect& card);
    // The picked one is gone for good, the others are dealt again into the places that are left.
    Sequence DealAgain();
    // Moves the cards into the places that are left, in their present order.
    void Spread();
    // The picked card flies into the collection.
    void LeaveWithPicked();
    void Clear();

private:
    RevealCardEffect& AddCard(int slot, const Definition& booster);
    Vector3 PlaceOf(int slot) const;
    float FitToWidth() const;
    static Sequence Gather(RevealCardEffect& card, float delay, float z);
    Sequence Settle(RevealCardEffect& card, int slot, float delay) const;

    Ref<RevealCardEffect> m_revealTemplate;
    std::vector<Ref<RevealCardEffect>> m_cards; // by slot after each deal
    std::vector<int> m_discardedCardSlots;
    Ref<RevealCardEffect> m_selectedCardToReveal;
    PUBLISH(PackCards, Component, m_revealTemplate)
};
