/*
 * Keeps the state that the activators share, and the steps that begin and end a show or hide.
 * `Begin` sets the direction, which the sound, the colliders and `EndHide` then follow. A subclass
 * supplies the animation in between, or calls `ShowAtOnce` to do without one.
 */
#include "ui/activators/CustomActivator.h"

#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "platform/touch/BoxCollider.h"

REGISTER_COMPONENT(CustomActivator)

void CustomActivator::OnEnable()
{
    // This runs at each activation; without the clearing, the same colliders would be listed
    // again.
    m_colliders.clear();
    GetObject().VisitComponents<BoxCollider>(IncludeInactive,
                                             [&](BoxCollider& collider) { m_colliders.push_back(collider); });
    if (m_activateOnEnable) Show(/*delay=*/{}, /*callback=*/{});
}

void CustomActivator::Begin(bool show, float delay)
{
    // Comes first, so that no sequence of the earlier call goes on with the new direction.
    StopAllSequences();
    m_boolValue = show; // true for a show, false for a hide
    m_delay = delay;
}

void CustomActivator::PostSound() const
{
    const std::string& event = m_boolValue ? m_activateAudioEvent : m_hideAudioEvent;
    if (!event.empty()) Audio::Post(event, &GetObject());
}

void CustomActivator::EnableCollidersOnlyIfShown() const
{
    for (const Ref<BoxCollider>& collider : m_colliders)
        if (collider) collider->SetEnabled(m_boolValue);
}

void CustomActivator::ShowAtOnce(const ActivatorCallback& callback)
{
    Begin(/*show=*/true, /*delay=*/0);
    GetObject().SetActive(true);
    m_active = true;
    EndShow(callback);
}

void CustomActivator::EndShow(const ActivatorCallback& callback) const
{
    if (callback) callback();
}

void CustomActivator::EndHide(const ActivatorCallback& callback) const
{
    if (callback) callback();
    if (!m_boolValue) GetObject().SetActive(false); // the callback may have shown the object again
}
