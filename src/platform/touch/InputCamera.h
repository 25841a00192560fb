#pragma once

#include "platform/objects/Component.h"

class Camera;

// Takes the touches on what a camera shows. The camera with the greatest depth is asked first, and one below gets only
// what touched nothing above. Switched off, it locks its layers for touches; they are still drawn.
//
//     "components": [{"type": "Camera", "m_layers": ["_BoardUI"], "m_depth": 2}, {"type": "InputCamera"}]
class InputCamera : public Component {
public:
    // The one on the same object unless another is authored.
    Camera* GetCamera() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Camera> m_camera;
    PUBLISH(InputCamera, Component, m_camera)
};
