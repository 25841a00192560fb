#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/objects/Component.h"

// A square with a square hole, as the mesh of its object's renderer.
class DonutQuad : public Component {
public:
    static constexpr Vector2 s_size{1, 1};

protected:
    void OnWake() override { Generate(); }
    void OnUpdate() override;

private:
    void Generate();

    float m_hole = 0; // 0 … 1 of the outer size
    float m_currentHoleSize = 0;
    PUBLISH(DonutQuad, Component, m_hole)
};
