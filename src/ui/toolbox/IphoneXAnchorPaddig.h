#pragma once

#include "platform/objects/Component.h"

class CameraAnchor;

// Moves an object that is anchored at the upper edge below the notch, on devices that have one.
class IphoneXAnchorPaddig : public Component {
public:
    static bool IsNotchedDevice();

protected:
    void OnWake() override;

private:
    Ref<CameraAnchor> m_anchor;
    PUBLISH(IphoneXAnchorPaddig, Component, m_anchor)
};
