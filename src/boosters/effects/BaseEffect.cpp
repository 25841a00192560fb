/*
 * Gives booster effects their values and their ways to end. `SetProperties` comes first: it
 * applies the fixed values and collects the fields that `SetBlackboardOverrideFields` later fills
 * from the run's blackboard, so a blackboard value replaces a fixed one. The `EndAfter` sequences
 * and `DestroyWithDelay` remove the whole object.
 */
#include "boosters/effects/BaseEffect.h"

#include "boosters/BoosterExecutionState.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/log/Debug.h"

REGISTER_COMPONENT(BaseEffect)

namespace {

// Refuses references to objects: a booster's definition isn't part of any scene.
struct PropertyReader : ReferenceFinder {
    Found FindReference(const JsonValue& path, TypeKey) override
    {
        throw JsonError(path, "a booster can't name an object of the scene");
    }
};

} // namespace

void EffectProperty::Read(const JsonValue& json) const
{
    PropertyReader reader;
    try {
        m_read(reader, json, m_value);
    } catch (const JsonError& error) {
        // Stopping the error here lets the remaining properties of the list still be read.
        Debug::LogError(error.what());
    }
}

void BaseEffect::SetProperties(const std::vector<BoosterPropertyField>& propertyList)
{
    for (const BoosterPropertyField& field : propertyList) {
        const auto property = FindProperty(field.propertyName);
        if (!property) continue;
        if (field.value.Exists()) property->Read(field.value);
        if (field.blackboardOverwrite) blackboardOverwriteFields.push_back(field);
    }
}

void BaseEffect::SetBlackboardOverrideFields()
{
    if (!executionState) return;
    for (const BoosterPropertyField& field : blackboardOverwriteFields) {
        const auto& blackboard = executionState->blackboard;
        // If each target has an effect of its own, each of these effects also has values of its own.
        const auto found =
            blackboard.find(instanceType == EffectInstanceCount::OneForEachTarget ? PerInstanceKey(field.blackboardName)
                                                                                  : field.blackboardName);
        // `SetProperties` collects only fields whose property exists, so the result can be used
        // without a check.
        if (found != blackboard.end()) FindProperty(field.propertyName)->Set(found->second);
    }
}

void BaseEffect::WritePerInstanceBlackboardData(std::string_view key, std::any value) const
{
    executionState->blackboard.insert_or_assign(PerInstanceKey(key), std::move(value));
}

std::string BaseEffect::PerInstanceKey(std::string_view key) const
{
    // Instance 2 and the key "scale" give "I2_scale".
    return "I" + std::to_string(instanceNumber) + "_" + std::string(key);
}

void BaseEffect::DestroyWithDelay(float seconds)
{
    CallLater(seconds, [this] { GetObject().Destroy(); });
}

Sequence BaseEffect::EndAfter(const ParticleSystem& particles)
{
    // The sequence keeps only a reference, so the particle system must exist until the wait is
    // over.
    co_await Until([&particles] { return !particles.IsAlive(); });
    GetObject().Destroy();
}

Sequence BaseEffect::EndAfter(std::vector<RunningSequence> parts)
{
    // The parts already run side by side, so waiting for them in turn takes as long as the
    // longest: 1 and 3 seconds end after 3.
    for (const RunningSequence& part : parts)
        co_await part;
    GetObject().Destroy();
}
