#include "boosters/BoosterCardManager.h"

#include "boosters/BoosterCard.h"

std::vector<std::shared_ptr<ExecutableBooster>> BoosterCardManager::GetHandOfExecutableBoosters() const
{
    std::vector<std::shared_ptr<ExecutableBooster>> records;
    for (const auto* cards : {&m_boosterCards, &m_discardedBoosterCards})
        for (const Ref<BoosterCard>& card : *cards)
            records.push_back(card->GetExecutableBooster());
    return records;
}
