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
    // Of the template `kind`, below `parent`; with `animate` it comes by its activator.
    TournamentPrizeStack& Add(const SceneObject& kind, SceneObject& parent, RewardType type, int32_t amount,
                              std::string_view prefix = "", bool animate = false);
    void Begin() { m_used = 0; }
    void End(); // hides what is left over
    // All of them, but for tile backs, which look different.
    void Show(const TournamentRewards& rewards, const SceneObject& kind, SceneObject& parent);
    // The first tile back among them; null, and none is shown, without one.
    SceneObject* ShowTileBack(const TournamentRewards& rewards, const SceneObject& kind, SceneObject& parent);
    void Clear();

    const std::vector<Ref<TournamentPrizeStack>>& GetStacks() const { return m_stacks; }
    TournamentPrizeStack* Find(RewardType type) const; // among those shown

private:
    std::vector<Ref<TournamentPrizeStack>> m_stacks;
    size_t m_used = 0;
    Ref<SceneObject> m_tileBack;
};
