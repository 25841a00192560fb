#pragma once

#include "platform/objects/Component.h"

class CameraAnchor;

// Moves what hangs at the upper edge clear of a notch.
class IphoneXAnchorPaddig : public Component {
public:
    static bool IsNotchedDevice();

protected:
    void OnWake() override;

private:
    Ref<CameraAnchor> m_anchor;
    PUBLISH(IphoneXAnchorPaddig, Component, m_anchor)
};
