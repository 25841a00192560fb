#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "platform/objects/Operations.h"

// Shakes the main camera. Calls during a shake are ignored.
class CameraShaker : public Component {
public:
    void Shake() { ShakeCamera(/*strength=*/1, /*vibrato=*/20); }
    void BigShake() { ShakeCamera(/*strength=*/2.5f, /*vibrato=*/30); }
    // Rotates the camera by up to `strength` degrees, `vibrato` times a second.
    void ShakeCamera(float strength, int vibrato);

protected:
    void OnStart() override;

private:
    Quaternion m_originalRotation{1, 0, 0, 0}; // of the camera
    bool m_isShakeRunning = false;
    OPERATIONS(Component, Shake, BigShake)
    PUBLISH(CameraShaker, Component)
};
