#pragma once

#include "match/board/BoosterTargetObject.h"
#include "platform/objects/Singleton.h"
#include "services/boosters/Booster.h"

#include <memory>
#include <string_view>
#include <vector>

class BaseEffect;
class BoosterExecutionState;

// Creates the effects of a match from their templates, whose root has a `BaseEffect`. For a name without such a
// template, only logs an error.
class EffectFactory : public Singleton<EffectFactory> {
public:
    using PropertyList = std::vector<BoosterPropertyField>;

    // Returns the effect in the template of that name. Null if there is none.
    static const BaseEffect* FindTemplate(std::string_view name);

    // Returns null if there is no such effect. The caller adds the targets.
    static BaseEffect* InstantiateEffect(std::string_view name, Vector3 position, bool isLocalPlayer);
    // Also sets the effect's properties. For the name "BoosterSoundEffect", only plays a sound and returns null.
    static BaseEffect* InstantiateEffect(std::string_view name, Vector3 position, const PropertyList& propertyList,
                                         bool isLocalPlayer);
    // Plays the sound that the property "soundEffectKey" names.
    static void PlaySoundEffect(const PropertyList& propertyList);
    // Plays nothing once the match's result is shown.
    static void PlaySound(std::string_view sound, const SceneObject* emitter = nullptr);

    // After the delay, creates the effect for one of several targets. `instanceNumber` is the index of that target.
    void InstantiateEffectWithDelay(std::string_view name, float delay, int32_t instanceNumber,
                                    const BoosterTargetObject& target,
                                    std::shared_ptr<BoosterExecutionState> executionState,
                                    const PropertyList& propertyList, bool isLocalPlayer);

private:
    PUBLISH(EffectFactory, Singleton<EffectFactory>)
};
