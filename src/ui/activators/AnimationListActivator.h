#pragma once

#include "ui/activators/CustomActivator.h"
#include "ui/activators/MinMax.h"

#include <memory>

class ClipPlayer;
struct Clip;

// Base of the activators that play a clip on each of several clip players. The lists of clips have the same order as
// the list of players.
class AnimationListActivator : public CustomActivator {
public:
    void Show(std::optional<float> delay, ActivatorCallback callback) override;
    void Hide(ActivatorCallback callback) override;
    void SnapToShown() override;

protected:
    using Clips = std::vector<std::shared_ptr<const Clip>>;

    virtual float GetDefaultDelay() const = 0; // for a call of `Show` without a delay
    virtual Sequence Play(ActivatorCallback callback) = 0;

    // The clip of the running show or hide for one player; null if it has none.
    const std::shared_ptr<const Clip>& CurrentClip(size_t index) const;
    void HoldFirstFrames();
    void PlayIdleNext(size_t index); // only after a show
    // Ends the show or hide as soon as no player plays its clip any more.
    Sequence WaitForEnd(ActivatorCallback callback);

    float m_crossfadeTime = 0; // seconds
    MinMax m_randomAnimSpeed;
    std::vector<Ref<ClipPlayer>> m_animation;
    Clips m_animClipShow;
    Clips m_animClipIdle;
    Clips m_animClipHide;
    PUBLISH(AnimationListActivator, CustomActivator, m_crossfadeTime, m_randomAnimSpeed, m_animation, m_animClipShow,
            m_animClipIdle, m_animClipHide)
};
