/*
 * Resolves who played a booster and who didn't, and collects what its steps have affected. Both
 * players are looked up in the current `GameFlow` at each call, so a match must exist by then.
 * Steps add effect targets, which are later read back by type.
 */
#include "boosters/BoosterExecutionState.h"

#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"

#include <algorithm>

BoosterExecutionState::BoosterExecutionState(int32_t seed, bool executedByLocalPlayer,
                                             std::shared_ptr<BoosterExecutionWrapper> wrapper)
    : m_seed(seed), m_executedByLocalPlayer(executedByLocalPlayer), m_executionWrapper(std::move(wrapper))
{
}

GamePlayer& BoosterExecutionState::GetPlayer() const
{
    const GameFlow& match = *GameFlow::Instance();
    return m_executedByLocalPlayer ? match.GetLocalPlayer() : match.GetOpponentPlayer();
}

GamePlayer& BoosterExecutionState::GetOtherPlayer() const
{
    const GameFlow& match = *GameFlow::Instance();
    return m_executedByLocalPlayer ? match.GetOpponentPlayer() : match.GetLocalPlayer();
}

void BoosterExecutionState::RefreshPendingScore() const
{
    if (!m_executedByLocalPlayer) return;
    // Does nothing if the player object isn't a `LocalGamePlayer`.
    if (auto* player = dynamic_cast<LocalGamePlayer*>(&GetPlayer())) player->UpdatePendingScore();
}

void BoosterExecutionState::AddEffectTargets(const std::vector<EffectTarget>& targets)
{
    const std::hash<EffectTarget> hash; // needed because `==` takes a tile and a square, for instance, for equal
    // Each new target is stored before the next is checked, so repeats within `targets` are
    // dropped too.
    for (const EffectTarget& target : targets)
        if (std::ranges::none_of(m_effectTargets,
                                 [&](const auto& known) { return hash(known) == hash(target) && known == target; }))
            m_effectTargets.push_back(target);
}

std::vector<BoosterTargetObject> BoosterExecutionState::GetEffectTargetsForType(EffectTargetType types) const
{
    std::vector<BoosterTargetObject> objects;
    // `types` is a mask: one shared bit is enough. An object may be stored under several types, so
    // the result is checked for repeats again, this time by object alone.
    for (const EffectTarget& target : m_effectTargets)
        if ((target.m_type & types) && std::ranges::find(objects, target.m_target) == objects.end())
            objects.push_back(target.m_target);
    return objects;
}
