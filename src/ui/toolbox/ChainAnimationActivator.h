#pragma once

#include "ui/activators/AnimationListActivator.h"

// Plays several clips, which start together or, with a cross-fade time, one after another.
class ChainAnimationActivator : public AnimationListActivator {
public:
    float GetCrossFadeTime() const { return m_crossfadeTime; }

protected:
    float GetDefaultDelay() const override { return m_defaultDelay; }
    Sequence Play(ActivatorCallback callback) override;

private:
    float m_defaultDelay = 0;
    PUBLISH(ChainAnimationActivator, AnimationListActivator, m_defaultDelay)
};
