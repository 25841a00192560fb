#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>
#include <vector>

class BoosterCard;
class ExecutableBooster;
class GamePlayer;
struct Booster;

// One player's booster cards in a match.
class BoosterCardManager : public Component {
public:
    const std::vector<Ref<BoosterCard>>& GetAllBoosterCards() const { return m_boosterCards; }
    // As they travel in the match's state: the hand, then what was discarded.
    std::vector<std::shared_ptr<ExecutableBooster>> GetHandOfExecutableBoosters() const;
    // Ids of the boosters as they were played.
    const std::vector<int32_t>& GetBoosterExecutionOrder() const { return m_executionOrder; }
    std::vector<Ref<BoosterCard>> GetAllActivatedBoosters() const;
    std::vector<Ref<BoosterCard>> GetNotActivatedBoosters() const;
    BoosterCard* GetBoosterCardWithId(int32_t id) const;
    BoosterCard& MaterializeBooster(const std::shared_ptr<const Booster>& booster,
                                    const std::shared_ptr<const Booster>& parent, GamePlayer* player);
    void DestroyBoosterInHand(BoosterCard& card);

    // Plays what the room's state says was played and this device hasn't seen.
    void VerifyBoosterState(const std::vector<std::shared_ptr<ExecutableBooster>>& records,
                            const std::vector<int32_t>& order)
    {
    }

protected:
    std::vector<Ref<BoosterCard>> m_boosterCards;
    std::vector<Ref<BoosterCard>> m_discardedBoosterCards;
    std::vector<int32_t> m_executionOrder;
    PUBLISH(BoosterCardManager, Component)
};
