#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/objects/Component.h"

class MeshRenderer;

// Gives the mesh renderer beside it a disc, one unit across.
class CircleQuad : public Component {
public:
    // Its middle first, then the rim, each with its place in the texture.
    static Mesh GenerateDonutQuad(int segments);

protected:
    void OnWake() override;

private:
    int m_segments = 32;
    PUBLISH(CircleQuad, Component, m_segments)
};
