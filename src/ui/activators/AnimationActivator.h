#pragma once

#include "ui/activators/CustomActivator.h"
#include "ui/activators/MinMax.h"

#include <memory>

class ClipPlayer;
struct Clip;

// Plays a clip when its object appears, a second one again and again while it is visible, and a third when it
// disappears.
//
//     {"type": "ClipPlayer"}, {"type": "AnimationActivator", "m_animClipShow": "clip:popup_show",
//      "m_animClipHide": "clip:popup_hide", "m_activateAudioEvent": "POPUP_OPEN"}
class AnimationActivator : public CustomActivator {
public:
    // `delay` counts only if the template has no delay of its own, `m_defaultDelay`.
    void Show(std::optional<float> delay, ActivatorCallback callback) override;
    void Hide(ActivatorCallback callback) override;
    void SnapToShown() override;

protected:
    void OnEnable() override;

private:
    void FindAnimation();
    Sequence Play(ActivatorCallback callback);
    Sequence WaitForEnd(ActivatorCallback callback);

    float m_defaultDelay = 0;  // seconds before the show clip
    float m_crossfadeTime = 0; // into the idle clip, and out of it
    MinMax m_randomAnimSpeed;
    Ref<ClipPlayer> m_animation; // if not set, the one on this object
    std::shared_ptr<const Clip> m_animClipShow;
    std::shared_ptr<const Clip> m_animClipIdle;
    std::shared_ptr<const Clip> m_animClipHide;
    bool m_dontMessWithColliders = true; // if false, touches count only while the object is shown
    std::shared_ptr<const Clip> m_currentAnimationClip;
    PUBLISH(AnimationActivator, CustomActivator, m_defaultDelay, m_crossfadeTime, m_randomAnimSpeed, m_animation,
            m_animClipShow, m_animClipIdle, m_animClipHide, m_dontMessWithColliders)
};
