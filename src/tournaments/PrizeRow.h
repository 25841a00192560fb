#pragma once

#include "platform/objects/Ref.h"
#include "services/tournaments/TournamentReward.h"
#include "tournaments/TournamentPrizeStack.h"

#include <string_view>
#include <vector>

class SceneObject;

// Shows prizes side by side. Reuses its scene objects when the prizes change.
class PrizeRow {
public:
    // To change the prizes, call `Begin`, `Add` for each prize, and `End`, which hides the objects that are left over.
    void Begin() { m_used = 0; }
    // Creates the prize's object below `parent`, unless one can be reused. With `animate`, its activator shows the
    // prize.
    TournamentPrizeStack& Add(const SceneObject& prizeTemplate, SceneObject& parent, RewardType type, int32_t amount,
                              std::string_view prefix = "", bool animate = false);
    void End();
    // Replaces the prizes by all of these rewards except tile backs, which look different.
    void Show(const TournamentRewards& rewards, const SceneObject& prizeTemplate, SceneObject& parent);
    // Shows the first tile back among the rewards, and returns it; null if there is none.
    SceneObject* ShowTileBack(const TournamentRewards& rewards, const SceneObject& prizeTemplate, SceneObject& parent);
    void Clear(); // destroys the objects of all prizes except the tile back

    const std::vector<Ref<TournamentPrizeStack>>& GetStacks() const { return m_stacks; }
    TournamentPrizeStack* Find(RewardType type) const; // null unless such a prize is shown

private:
    std::vector<Ref<TournamentPrizeStack>> m_stacks;
    size_t m_used = 0; // how many of the stacks show a prize
    Ref<SceneObject> m_tileBack;
};
