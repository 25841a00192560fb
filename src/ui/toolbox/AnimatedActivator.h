#pragma once

#include "ui/activators/CustomActivator.h"

#include <string_view>

class Animator;

// Shows and hides its object by means of an `Animator`: sets the animator's flag "Show", and waits until it has a state
// tagged "Showing" or "Hidden".
class AnimatedActivator : public CustomActivator {
public:
    void Show(std::optional<float> delay, ActivatorCallback callback) override;
    void Hide(ActivatorCallback callback) override;
    void SetTrigger(std::string_view id, float delay); // a trigger of the animator, after `delay` seconds

protected:
    void OnEnable() override;

private:
    Sequence Play(ActivatorCallback callback);
    Sequence WaitForEnd(ActivatorCallback callback);
    Sequence SetTriggerWithDelay();

    float m_defaultDelay = 0;
    Ref<Animator> m_animator; // if not set, the one on this object
    std::string m_animID;     // the animator's flag or trigger to set next
    RunningSequence m_trigger;
    PUBLISH(AnimatedActivator, CustomActivator, m_defaultDelay, m_animator)
};
