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
    // In units of the design, y up.
    Vector2 GetOffset() const { return m_offset; }
    void SetOffset(Vector2 offset);
    // The camera that draws the object's layer if none is set.
    Camera* GetCamera() const;

protected:
    void OnWake() override { Place(); }
    void OnEnable() override { Place(); }
    void OnLateUpdate() override { Place(); }

private:
    void Place();

    mutable Ref<Camera> m_camera;
    Anchor m_anchor = Anchor::UpperCenter;
    Vector2 m_offset{0, 0};
    std::optional<Vector2> m_place; // where it was put last
    PUBLISH(CameraAnchor, Component, m_camera, m_anchor, m_offset)
};
