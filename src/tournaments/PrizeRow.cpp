/*
 * Keeps a pool of prize stacks that grows on demand and shrinks only in `Clear`. The first
 * `m_used` stacks hold the current prizes, and `End` hides the rest. `Show` makes a whole pass
 * from `Begin` to `End`; a caller that wants prefixes or animation makes the pass itself. The tile
 * back has a separate object, which such a pass leaves alone.
 */
#include "tournaments/PrizeRow.h"

#include "platform/objects/SceneObject.h"
#include "profile/TilebackLoader.h"
#include "services/tournaments/TournamentHelper.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>

TournamentPrizeStack& PrizeRow::Add(const SceneObject& prizeTemplate, SceneObject& parent, RewardType type,
                                    int32_t amount, std::string_view prefix, bool animate)
{
    // After a pass with three prizes, the next pass reuses stacks 0 to 2, and only a fourth prize
    // creates an object. Template and parent have no effect on a reused stack.
    if (m_used == m_stacks.size()) {
        SceneObject& copy = SceneObject::Instantiate(prizeTemplate, &parent);
        copy.SetLayerOfTree(parent.GetLayer());
        m_stacks.emplace_back(copy.GetComponent<TournamentPrizeStack>());
    }
    TournamentPrizeStack& stack = *m_stacks[m_used++];
    stack.SetupPrizeStack(type, amount, TournamentHelper::GetColorFromRewardType(type), prefix);
    stack.GetTransform().SetLocalScale(1); // its activator may have scaled it down to hide it
    stack.GetObject().SetActive(true);
    if (animate) SceneObjectExtensions::CustomActivate(stack.GetObject(), true);
    return stack;
}

void PrizeRow::End()
{
    for (size_t i = m_used; i < m_stacks.size(); ++i)
        m_stacks[i]->GetObject().SetActive(false);
}

void PrizeRow::Show(const TournamentRewards& rewards, const SceneObject& prizeTemplate, SceneObject& parent)
{
    Begin();
    for (const TournamentReward& reward : rewards)
        if (reward.m_rewardType != RewardType::TileBack)
            Add(prizeTemplate, parent, reward.m_rewardType, TournamentHelper::GetAmountOfReward(reward));
    End();
}

SceneObject* PrizeRow::ShowTileBack(const TournamentRewards& rewards, const SceneObject& prizeTemplate,
                                    SceneObject& parent)
{
    const auto reward = std::ranges::find(rewards, RewardType::TileBack, &TournamentReward::m_rewardType);
    if (reward == rewards.end()) {
        if (m_tileBack) m_tileBack->SetActive(false);
        return nullptr;
    }
    if (!m_tileBack) {
        m_tileBack = SceneObject::Instantiate(prizeTemplate, &parent);
        m_tileBack->SetLayerOfTree(parent.GetLayer());
    }
    m_tileBack->SetActive(true);
    m_tileBack->GetComponentInChildren<TilebackLoader>(IncludeInactive)->LoadTileBack(reward->m_product);
    return m_tileBack.Get();
}

void PrizeRow::Clear()
{
    for (const Ref<TournamentPrizeStack>& stack : m_stacks)
        if (stack) stack->GetObject().Destroy();
    m_stacks.clear();
    // `Add` tests for equality with the size, so a leftover count of 3 would make it index into
    // the empty vector.
    m_used = 0;
}

TournamentPrizeStack* PrizeRow::Find(RewardType type) const
{
    // A hidden stack can still have the type of an earlier prize, so the type alone isn't enough.
    for (const Ref<TournamentPrizeStack>& stack : m_stacks)
        if (stack->GetRewardType() == type && stack->GetObject().IsActiveSelf()) return stack.Get();
    return nullptr;
}
