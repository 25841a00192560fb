#pragma once

#include "platform/objects/Component.h"

// Base of components that fit their object to the visible area, at the start and whenever the window's shape changes.
class ScreenFitter : public Component {
protected:
    void OnStart() override;
    virtual void Fit() = 0;

private:
    PUBLISH(ScreenFitter, Component)
};
