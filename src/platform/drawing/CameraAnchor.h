#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/objects/Component.h"

#include <optional>

class Camera;

// Keeps its object at an edge, a corner or the middle of what a camera shows, on every screen.
class CameraAnchor : public Component {
public:
    Anchor GetAnchor() const { return m_anchor; }
    void SetAnchor(Anchor anchor);
    // From the anchor to the object, in units, y up.
    Vector2 GetOffset() const { return m_offset; }
    void SetOffset(Vector2 offset);
    // The camera that the template names, or else the one that draws the object's layer.
    Camera* GetCamera() const;

protected:
    void OnWake() override { MoveObject(); }
    void OnEnable() override { MoveObject(); }
    void OnLateUpdate() override { MoveObject(); }

private:
    void MoveObject();

    mutable Ref<Camera> m_camera;
    Anchor m_anchor = Anchor::UpperCenter;
    Vector2 m_offset{0, 0};
    std::optional<Vector2> m_lastPosition; // where this component put the object last
    PUBLISH(CameraAnchor, Component, m_camera, m_anchor, m_offset)
};
