/*
 * Turns an effect's name into a live copy of its template, or into just a sound. The delayed
 * variant goes through the overload with properties, which in turn relies on the plain one, so a
 * missing template is logged in one place and reaches each caller as null. Sounds take a separate
 * path that ends in a check of the result popup.
 */
#include "boosters/effects/EffectFactory.h"

#include "boosters/effects/BaseEffect.h"
#include "match/popups/PopupManager.h"
#include "platform/log/Debug.h"
#include "platform/objects/Template.h"
#include "platform/sound/Audio.h"

REGISTER_COMPONENT(EffectFactory)

namespace {

constexpr std::string_view SoundOnly = "BoosterSoundEffect"; // has no template

} // namespace

const BaseEffect* EffectFactory::FindTemplate(std::string_view name)
{
    // Asks for existence first, so `Get` only runs for a name that has a template.
    return Template::Exists(name) ? Template::Get(name).GetComponent<BaseEffect>() : nullptr;
}

BaseEffect* EffectFactory::InstantiateEffect(std::string_view name, Vector3 position, bool isLocalPlayer)
{
    const BaseEffect* original = FindTemplate(name);
    if (!original) {
        Debug::LogError("There is no template \"" + std::string(name) + "\" with a BaseEffect");
        return nullptr;
    }
    auto* effect = SceneObject::Instantiate(original->GetObject(), position).GetComponent<BaseEffect>();
    effect->SetIsLocalPlayer(isLocalPlayer);
    return effect;
}

BaseEffect* EffectFactory::InstantiateEffect(std::string_view name, Vector3 position, const PropertyList& propertyList,
                                             bool isLocalPlayer)
{
    // Must come before the template lookup, which would log an error for this name.
    if (name == SoundOnly) {
        PlaySoundEffect(propertyList);
        return nullptr;
    }
    BaseEffect* effect = InstantiateEffect(name, position, isLocalPlayer);
    if (effect) effect->SetProperties(propertyList);
    return effect;
}

void EffectFactory::PlaySoundEffect(const PropertyList& propertyList)
{
    std::string_view sound;
    // The loop doesn't stop at a match: of two text values under this key, the later one wins. A
    // value that isn't text is skipped.
    for (const BoosterPropertyField& field : propertyList)
        if (field.propertyName == "soundEffectKey" && field.value.IsText()) sound = field.value.AsText();
    if (!sound.empty()) PlaySound(sound);
}

void EffectFactory::PlaySound(std::string_view sound, const SceneObject* emitter)
{
    const PopupManager* popups = PopupManager::Instance();
    // Without a popup manager the sound still plays.
    if (!popups || !popups->IsResultShown()) Audio::Post(sound, emitter);
}

void EffectFactory::InstantiateEffectWithDelay(std::string_view name, float delay, int32_t instanceNumber,
                                               const BoosterTargetObject& target,
                                               std::shared_ptr<BoosterExecutionState> executionState,
                                               const PropertyList& propertyList, bool isLocalPlayer)
{
    // Captures copies, as the caller's arguments may be gone when the delay ends. `name` becomes a
    // string because copying a view would not keep its characters alive.
    CallLater(delay, [=, name = std::string(name)] {
        BaseEffect* effect = InstantiateEffect(name, /*position=*/{0, 0, 0}, propertyList, isLocalPlayer);
        // Also the normal way out for a sound, which leaves no effect to set up.
        if (!effect) return;
        effect->executionState = executionState;
        effect->instanceType = EffectInstanceCount::OneForEachTarget;
        effect->instanceNumber = instanceNumber;
        effect->SetBlackboardOverrideFields();
        // Looked up only now, after the delay. If nothing is found, the effect stays, but without
        // a target.
        if (SceneObject* object = FindSceneObject(target)) effect->targets.emplace_back(object);
    });
}
