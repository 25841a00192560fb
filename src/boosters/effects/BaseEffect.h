#pragma once

#include "boosters/EffectTarget.h"
#include "platform/objects/Component.h"
#include "platform/objects/SceneObject.h"
#include "services/boosters/Booster.h"

#include <any>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class BoosterExecutionState;
class ParticleSystem;

// A value of an effect that booster definitions may set.
class EffectProperty {
public:
    template <class T>
    explicit EffectProperty(T& value)
        : m_value(&value),
          m_read([](ReferenceFinder& reader, const JsonValue& json, void* target) {
              ReadPublished(reader, json, *static_cast<T*>(target));
          }),
          m_set([](const std::any& from, void* target) {
              if (const T* found = std::any_cast<T>(&from)) *static_cast<T*>(target) = *found;
          })
    {
    }

    // Reads the value from the definition. If it doesn't fit, this logs an error and changes nothing.
    void Read(const JsonValue& json) const;
    // Sets the value if its type is exactly that of the property. Otherwise changes nothing.
    void Set(const std::any& value) const { m_set(value, m_value); }

private:
    void* m_value;
    void (*m_read)(ReferenceFinder&, const JsonValue&, void*);
    void (*m_set)(const std::any&, void*);
};

// Inside an effect class, after PUBLISH: what booster definitions may set, by the names that they use.
//
//     SET_BY_BOOSTERS(TileHooverAndSlamEffect, ("liftDuration", m_liftDuration), ("scale", m_scale))
//
// VISIT_FIELD calls `visit` with the name of each pair, and with that member of `self`.
#define SET_BY_BOOSTERS(Class, ...)                                                                                    \
public:                                                                                                                \
    std::optional<EffectProperty> FindProperty(std::string_view name) override                                         \
    {                                                                                                                  \
        Class& self = *this;                                                                                           \
        std::optional<EffectProperty> found;                                                                           \
        const auto visit = [&](std::string_view property, auto& member) {                                              \
            if (property == name) found.emplace(member);                                                               \
        };                                                                                                             \
        FOR_EACH_ARGUMENT(VISIT_FIELD, __VA_ARGS__)                                                                    \
        return found;                                                                                                  \
    }                                                                                                                  \
                                                                                                                       \
private:

// A visual effect of a booster: a component on an object of its own, which starts to play in its first frame and
// destroys itself at the end. Whoever creates an effect has to set the public members before that first frame.
class BaseEffect : public Component {
public:
    std::vector<Ref<SceneObject>> targets;
    std::shared_ptr<BoosterExecutionState> executionState;       // null outside a booster's run
    std::vector<BoosterPropertyField> blackboardOverwriteFields; // properties that get their values from the blackboard
    int32_t instanceNumber = 0;                                  // index among the instances of one effect step
    EffectInstanceCount instanceType = EffectInstanceCount::One; // `One`: plays for all targets together

    // Plays the effect. Only some effects override this function; they call it themselves when they start.
    virtual void Execute() {}
    // What kind of objects the effect gets as `targets`. Called on the template, before any instance exists.
    virtual EffectTargetType GetEffectTargetType() const { return EffectTargetType::None; }
    virtual std::optional<EffectProperty> FindProperty(std::string_view name) { return {}; }

    // Whether the local player has played the booster. In `TileDiscardEffect`: whether the tile turns over as it rises.
    bool IsLocalPlayer() const { return m_isLocalPlayer; }
    void SetIsLocalPlayer(bool isLocalPlayer) { m_isLocalPlayer = isLocalPlayer; }

    // Sets the values that the booster's definition gives. Skips properties that this effect doesn't have.
    void SetProperties(const std::vector<BoosterPropertyField>& propertyList);
    // Sets the properties whose values the booster's definition takes from the run's blackboard.
    void SetBlackboardOverrideFields();
    // Leaves a value on the blackboard that only effects with the same `instanceNumber` find.
    void WritePerInstanceBlackboardData(std::string_view key, std::any value) const;
    // Null if there is none, or if it was destroyed.
    SceneObject* GetFirstTarget() const { return targets.empty() ? nullptr : targets.front().Get(); }
    template <class T>
    T* GetFirstTarget() const
    {
        const SceneObject* target = GetFirstTarget();
        return target ? target->GetComponent<T>() : nullptr;
    }
    // Destroys the whole object, in the next frame at the earliest.
    void DestroyWithDelay(float seconds);
    // Destroys the object when the last particle has gone.
    Sequence EndAfter(const ParticleSystem& particles);
    // Destroys the object when all parts are over. Don't use a fixed time instead: one long frame can use it up, while
    // the parts still have something to show.
    Sequence EndAfter(std::vector<RunningSequence> parts);

private:
    std::string PerInstanceKey(std::string_view key) const;

    bool m_isLocalPlayer = false; // whether the player on this device has played the booster
    PUBLISH(BaseEffect, Component)
};
