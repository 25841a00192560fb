#pragma once

#include "boosters/effects/BaseEffect.h"

class ClipPlayer;

// Plays the clip of its template, once.
class AnimationEffect : public BaseEffect {
protected:
    void OnWake() override;

private:
    Ref<ClipPlayer> m_animation;
    PUBLISH(AnimationEffect, BaseEffect, m_animation)
};
