#pragma once

#include "platform/objects/Component.h"

// The padlock over a booster card: falls shut when it is made, and removes itself once it is opened.
class LockedBoosterEffect : public Component {
public:
    void AnimateOut();

protected:
    void OnStart() override;

private:
    PUBLISH(LockedBoosterEffect, Component)
};
