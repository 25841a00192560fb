#pragma once

#include "ui/activators/CustomActivator.h"
#include "ui/activators/MinMax.h"

#include <memory>

class ClipPlayer;
struct Clip;

// Base of the activators that play a clip on each of several players. The clip lists go by the players' order.
class AnimationListActivator : public CustomActivator {
public:
    void Show(std::optional<float> delay, ActivatorCallback callback) override;
    void Hide(ActivatorCallback callback) override;
    void SnapToShown() override;

protected:
    using Clips = std::vector<std::shared_ptr<const Clip>>;

    virtual float GetMissingDelay() const = 0; // for a show without a delay
    virtual Sequence Play(ActivatorCallback callback) = 0;

    const std::shared_ptr<const Clip>& Current(size_t index) const;
    void HoldFirstFrames();
    void PlayIdleNext(size_t index);
    // Waits until no player plays its clip any more.
    Sequence Watch(ActivatorCallback callback);

    float m_crossfadeTime = 0;
    MinMax m_randomAnimSpeed;
    std::vector<Ref<ClipPlayer>> m_animation;
    Clips m_animClipShow;
    Clips m_animClipIdle;
    Clips m_animClipHide;
    PUBLISH(AnimationListActivator, CustomActivator, m_crossfadeTime, m_randomAnimSpeed, m_animation, m_animClipShow,
            m_animClipIdle, m_animClipHide)
};
