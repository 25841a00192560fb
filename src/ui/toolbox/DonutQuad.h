#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/objects/Component.h"

// Makes the mesh of its object's renderer a square with a square hole.
class DonutQuad : public Component {
public:
    static constexpr Vector2 s_size{1, 1};

protected:
    void OnWake() override { Generate(); }
    void OnUpdate() override;

private:
    void Generate();

    float m_hole = 0; // the hole's size: 0 … 1, as a part of the whole
    float m_currentHoleSize = 0;
    PUBLISH(DonutQuad, Component, m_hole)
};
