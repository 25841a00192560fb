#pragma once

#include "match/board/BoosterTargetObject.h"
#include "platform/objects/Singleton.h"
#include "services/boosters/Booster.h"

#include <memory>
#include <string_view>
#include <vector>

class BaseEffect;
class BoosterExecutionState;

// Makes the effects of a match from their templates, whose root has a `BaseEffect`. A name without one only logs an
// error.
class EffectFactory : public Singleton<EffectFactory> {
public:
    using PropertyList = std::vector<BoosterPropertyField>;

    // The one in the template; null when there is none.
    static const BaseEffect* FindTemplate(std::string_view name);

    // Null when nothing was made. The caller adds the targets.
    static BaseEffect* InstantiateEffect(std::string_view name, Vector3 position, bool isLocalPlayer);
    // For "BoosterSoundEffect" it only plays the sound, and returns null.
    static BaseEffect* InstantiateEffect(std::string_view name, Vector3 position, const PropertyList& propertyList,
                                         bool isLocalPlayer);
    // Posts the event of the last "soundEffectKey".
    static void PlaySoundEffect(const PropertyList& propertyList);
    // Plays nothing once the match's result is shown.
    static void PlaySound(std::string_view event, const SceneObject* emitter = nullptr);

    // Makes one effect of a group that has one for each target.
    void InstantiateEffectWithDelay(std::string_view name, float delay, int32_t instanceNumber,
                                    const BoosterTargetObject& target,
                                    std::shared_ptr<BoosterExecutionState> executionState,
                                    const PropertyList& propertyList, bool isLocalPlayer);

private:
    PUBLISH(EffectFactory, Singleton<EffectFactory>)
};
