/*
 * Keeps a player's cards in two lists, the hand and the discarded ones. `MaterializeBooster` adds
 * a card to the hand, and `DestroyBoosterInHand` moves it to the other list. Searches by id cover
 * both lists, so a booster is still found after its card has left the hand.
 */
#include "boosters/BoosterCardManager.h"

#include "boosters/Booster.h"
#include "boosters/BoosterCard.h"
#include "boosters/ExecutableBooster.h"
#include "matchscreen/flow/GamePlayer.h"
#include "platform/objects/SceneObject.h"

std::vector<std::shared_ptr<ExecutableBooster>> BoosterCardManager::GetHandOfExecutableBoosters() const
{
    std::vector<std::shared_ptr<ExecutableBooster>> records;
    for (const auto* cards : {&m_boosterCards, &m_discardedBoosterCards})
        for (const Ref<BoosterCard>& card : *cards)
            records.push_back(card->GetExecutableBooster());
    return records;
}

std::vector<Ref<BoosterCard>> BoosterCardManager::GetAllActivatedBoosters() const
{
    std::vector<Ref<BoosterCard>> cards;
    // Follows the order of play, not that of the lists. Ids without a card, or whose card isn't
    // activated, are skipped.
    for (int32_t id : m_executionOrder)
        if (auto* card = GetBoosterCardWithId(id); card && card->IsActivated()) cards.emplace_back(card);
    return cards;
}

std::vector<Ref<BoosterCard>> BoosterCardManager::GetNotActivatedBoosters() const
{
    std::vector<Ref<BoosterCard>> cards;
    for (const auto& card : m_boosterCards)
        if (!card->IsActivated()) cards.push_back(card);
    return cards;
}

BoosterCard* BoosterCardManager::GetBoosterCardWithId(int32_t id) const
{
    for (const auto* cards : {&m_discardedBoosterCards, &m_boosterCards})
        for (const auto& card : *cards)
            if (card->GetExecutableBooster()->m_id == id) return card.Get();
    return nullptr;
}

BoosterCard& BoosterCardManager::MaterializeBooster(const std::shared_ptr<const Booster>& booster,
                                                    const std::shared_ptr<const Booster>& parent, GamePlayer* player)
{
    auto record = std::make_shared<ExecutableBooster>();
    // The next id is the number of cards in both lists: 5 in the hand and 2 discarded give 7.
    // Discarding moves a card without changing the sum, so the id isn't given out twice.
    record->m_id = static_cast<int32_t>(m_boosterCards.size() + m_discardedBoosterCards.size());
    record->m_boosterName = booster->boosterInternalName;
    record->m_parentBooster = parent;
    BoosterCard& card = SceneObject::Create("card", &GetObject()).AddComponent<BoosterCard>();
    // Without a given player, one must exist among the children, since the result is dereferenced.
    card.SetUp(record, player ? *player : *GetComponentInChildren<GamePlayer>());
    m_boosterCards.emplace_back(card);
    return card;
}

void BoosterCardManager::DestroyBoosterInHand(BoosterCard& card)
{
    std::erase(m_boosterCards, &card);
    // The card's object isn't destroyed here; its record still counts for new ids and for the
    // match's state.
    m_discardedBoosterCards.emplace_back(card);
}
