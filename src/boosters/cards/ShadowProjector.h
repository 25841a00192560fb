#pragma once

#include "platform/objects/Component.h"

class Sprite;

// The shadow of a card. It stays flat on the table; while the card is lifted, it grows and moves down the screen.
class ShadowProjector : public Component {
public:
    void FadeIn(float duration, float delay);
    void FadeOut(float duration);

protected:
    void OnLateUpdate() override;

private:
    Ref<Sprite> m_staticShadowMesh;
    Ref<Transform> m_scaleNode;      // the parent of the shadow, which is scaled and moved
    Ref<Transform> m_rootAngleNode;  // whose tilt moves the shadow
    float m_scaleModifyPerZ = 0;     // for each unit towards the viewer
    float m_dropPerZ = 0;            // for each unit towards the viewer
    float m_yModifyPerRootAngle = 0; // how far the tilt moves the shadow
    PUBLISH(ShadowProjector, Component, m_staticShadowMesh, m_scaleNode, m_rootAngleNode, m_scaleModifyPerZ, m_dropPerZ,
            m_yModifyPerRootAngle)
};
