#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/objects/Component.h"

class MeshRenderer;

// Gives the `MeshRenderer` of its object a disc with a diameter of one unit.
class CircleQuad : public Component {
public:
    // Makes a disc, although the name says otherwise. The first vertex is its centre, the others are its rim.
    static Mesh GenerateDonutQuad(int segments);

protected:
    void OnWake() override;

private:
    int m_segments = 32;
    PUBLISH(CircleQuad, Component, m_segments)
};
