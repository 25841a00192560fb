#pragma once

#include "platform/objects/Component.h"

// Base of what suits its object to the visible area: when it starts, and again when the window gets another shape.
class ScreenFitter : public Component {
protected:
    void OnStart() override;
    virtual void Fit() = 0;

private:
    PUBLISH(ScreenFitter, Component)
};
