#pragma once

#include "platform/objects/Ref.h"
#include "services/tournaments/TournamentReward.h"
#include "tournaments/TournamentPrizeStack.h"

#include <string_view>
#include <vector>

class SceneObject;

// Prizes side by side. What was made for one tournament is used again for the next one.
class PrizeRow {
public:
    // Made of the template `kind`, below `parent`. With `animate`, its activator shows it.
    TournamentPrizeStack& Add(const SceneObject& kind, SceneObject& parent, RewardType type, int32_t amount,
                              std::string_view prefix = "", bool animate = false);
    void Begin() { m_used = 0; }
    void End(); // hides what is left over
    // Shows all rewards except tile backs, which look different.
    void Show(const TournamentRewards& rewards, const SceneObject& kind, SceneObject& parent);
    // Shows the first tile back among the rewards, and returns it; null if there is none.
    SceneObject* ShowTileBack(const TournamentRewards& rewards, const SceneObject& kind, SceneObject& parent);
    void Clear();

    const std::vector<Ref<TournamentPrizeStack>>& GetStacks() const { return m_stacks; }
    TournamentPrizeStack* Find(RewardType type) const; // among those shown

private:
    std::vector<Ref<TournamentPrizeStack>> m_stacks;
    size_t m_used = 0;
    Ref<SceneObject> m_tileBack;
};
