/*
 * Creates the instances of a single effect and hands them the scene objects to act on. After a
 * wait that includes the card's flight, the instance count decides two things: whether one
 * instance gets all objects or each target gets its own, and whether the targets are those picked
 * by the stage or those that its actions have changed. Both ways go through `Create`, which ties
 * the instance to the run's state.
 */
#include "boosters/steps/BoosterEffectStep.h"

#include "boosters/effects/BaseEffect.h"
#include "boosters/effects/EffectFactory.h"
#include "platform/log/Debug.h"

namespace {

constexpr float CardActivationDelay = 0.4f; // seconds

} // namespace

Sequence BoosterEffectStep::ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state)
{
    co_await Seconds(boosterEffect.delay + CardActivationDelay + state->GetCardFlightDuration());

    // The targets of the types that this effect shows.
    const auto effectTargets = [&]() -> std::vector<BoosterTargetObject> {
        // The template alone tells which type of target the effect shows, so no instance is needed
        // to ask. If it is missing, there are no targets.
        const BaseEffect* effect = EffectFactory::FindTemplate(boosterEffect.effectTemplate);
        if (!effect) return {};
        return state->GetEffectTargetsForType(effect->GetEffectTargetType());
    };
    switch (boosterEffect.instaceCount) {
    case EffectInstanceCount::One:
        // Creates its instance even if the target list is empty.
        ShowOnAll(state, state->targetList);
        break;
    case EffectInstanceCount::OneForEachTarget:
        co_await ShowOnEach(state, state->targetList);
        break;
    case EffectInstanceCount::OneForEachEffectTarget:
        Debug::Log("ACTIVATE " + boosterEffect.effectTemplate);
        // The effect targets are looked up only now, after the wait, so changes recorded in the
        // meantime are included.
        co_await ShowOnEach(state, effectTargets());
        break;
    case EffectInstanceCount::OneWithEffectTargets:
        ShowOnAll(state, effectTargets());
        break;
    }
}

// Takes the targets by value: the sequence pauses between them, and a later target step may
// replace `state->targetList` meanwhile.
Sequence BoosterEffectStep::ShowOnEach(std::shared_ptr<BoosterExecutionState> state,
                                       std::vector<BoosterTargetObject> targets)
{
    for (size_t i = 0; i < targets.size(); ++i) {
        // The instance number is the target's index in the list. A target without a scene object
        // still gets an instance, but one with no object to act on.
        if (BaseEffect* effect = Create(state, boosterEffect.instaceCount, static_cast<int32_t>(i)))
            if (SceneObject* object = FindSceneObject(targets[i])) effect->targets.emplace_back(object);
        // Also waits after the last target: three targets at 0.2 seconds keep the sequence running
        // for 0.6 seconds. Without a delay, all instances are created in one go.
        if (boosterEffect.delayPerInstance > 0) co_await Seconds(boosterEffect.delayPerInstance);
    }
}

void BoosterEffectStep::ShowOnAll(const std::shared_ptr<BoosterExecutionState>& state,
                                  const std::vector<BoosterTargetObject>& targets) const
{
    const bool isOne = boosterEffect.instaceCount == EffectInstanceCount::One;
    // Effects treat `OneWithEffectTargets` like `OneForEachEffectTarget`, so both are passed on as the latter.
    BaseEffect* effect = Create(state, isOne ? EffectInstanceCount::One : EffectInstanceCount::OneForEachEffectTarget,
                                /*instanceNumber=*/0);
    if (!effect) return;
    // Targets without a scene object are skipped, so `effect->targets` can be shorter than the
    // list and its indexes needn't match.
    for (const BoosterTargetObject& target : targets)
        if (SceneObject* object = FindSceneObject(target)) effect->targets.emplace_back(object);
}

BaseEffect* BoosterEffectStep::Create(const std::shared_ptr<BoosterExecutionState>& state,
                                      EffectInstanceCount instanceType, int32_t instanceNumber) const
{
    BaseEffect* effect = EffectFactory::InstantiateEffect(boosterEffect.effectTemplate, /*position=*/{0, 0, 0},
                                                          boosterEffect.templateProperties, isLocalPlayer);
    if (!effect) return nullptr;
    effect->executionState = state;
    effect->instanceType = instanceType;
    effect->instanceNumber = instanceNumber;
    // Runs after the state, type and number are set, but before the callers fill
    // `effect->targets`, so it can't rely on the targets.
    effect->SetBlackboardOverrideFields();
    return effect;
}
