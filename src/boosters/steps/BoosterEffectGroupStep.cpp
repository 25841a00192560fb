/*
 * Starts each effect of a group on each target, staggered over time. After one common wait,
 * `GetDelays` works out a delay for each target, in the order of the target list, and the factory
 * gets it together with the target and its index. The effects of a group share these delays, so
 * they reach a target together. The sequence ends without waiting for the staggered effects.
 */
#include "boosters/steps/BoosterEffectGroupStep.h"

#include "boosters/effects/EffectFactory.h"
#include "platform/objects/SceneObject.h"

namespace {

constexpr float CardActivationDelay = 2; // seconds; one less for the local player's card

} // namespace

Sequence BoosterEffectGroupStep::ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state)
{
    // With a group delay of 0, the wait is one second for the local player's card and two for the
    // opponent's.
    co_await Seconds(effectGroup.delay + CardActivationDelay - (isLocalPlayer ? 1 : 0));

    EffectFactory* factory = EffectFactory::Instance();
    if (!factory) co_return;
    const std::vector<float> delays = GetDelays(state->targetList);
    for (const BoosterEffect& effect : effectGroup.effects)
        for (size_t i = 0; i < delays.size(); ++i)
            factory->InstantiateEffectWithDelay(effect.effectTemplate, delays[i], static_cast<int32_t>(i),
                                                state->targetList[i], state, effect.templateProperties, isLocalPlayer);
}

std::vector<float> BoosterEffectGroupStep::GetDelays(const std::vector<BoosterTargetObject>& targets) const
{
    std::vector<float> delays;
    float nextDelay = 0;
    float gap = effectGroup.delayPerInstance;
    for (size_t i = 0; i < targets.size(); ++i) {
        // Runs from 0 to just below 1: four targets give 0, 0.25, 0.5 and 0.75. Without targets
        // the loop doesn't run, so there is no division by zero.
        const float part = static_cast<float>(i) / static_cast<float>(targets.size());
        switch (effectGroup.delayType) {
        case EffectDelayType::Linear:
            delays.push_back(static_cast<float>(i) * effectGroup.delayPerInstance);
            break;
        case EffectDelayType::Dampen:
            // Each gap is the one before times `dampening`. A first gap of 1 and a dampening of
            // 0.5 give 0, 1, 1.5, 1.75.
            delays.push_back(nextDelay);
            nextDelay += gap;
            gap *= effectGroup.dampening;
            break;
        case EffectDelayType::Curve:
            delays.push_back(effectGroup.curve.At(part) * effectGroup.totalTime);
            break;
        case EffectDelayType::DelayCurve:
            delays.push_back(nextDelay);
            // Here the curve gives the gap to the next target, whereas `Curve` reads the delay
            // itself from it. A constant curve of 0.5 with a total time of 2 gives 0, 1, 2 here,
            // but 1, 1, 1 there.
            nextDelay += effectGroup.curve.At(part) * effectGroup.totalTime;
            break;
        case EffectDelayType::DistanceFromPoint: {
            const SceneObject* object = FindSceneObject(targets[i]);
            // A target without a scene object counts as lying at the point itself, so its delay is
            // 0.
            const Vector3 position = object ? object->GetTransform().GetPosition() : effectGroup.position;
            // Here `dampening` is in seconds per unit.
            delays.push_back(glm::distance(position, effectGroup.position) * effectGroup.dampening);
            break;
        }
        }
    }
    return delays;
}
