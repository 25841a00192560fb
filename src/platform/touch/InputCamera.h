#pragma once

#include "platform/objects/Component.h"

class Camera;

// Lets the player touch what a camera shows. If several cameras show something at a point, the one with the greatest
// depth gets the touch. While this component is disabled, the camera's objects can't be touched, but are still drawn.
//
//     "components": [{"type": "Camera", "m_layers": ["_BoardUI"], "m_depth": 2}, {"type": "InputCamera"}]
class InputCamera : public Component {
public:
    // The camera on the same object, unless the template names another.
    Camera* GetCamera() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Camera> m_camera;
    PUBLISH(InputCamera, Component, m_camera)
};
