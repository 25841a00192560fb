#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class CatmullRomCurve;
class MeshRenderer;

// Lightning that sways and flickers between two objects.
class LightningArcEffect2 : public Component {
public:
    Ref<Transform> target1;
    Ref<Transform> target2;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void RebuildMesh(const CatmullRomCurve& curve);

    Ref<MeshRenderer> m_meshRenderer;
    float m_noiseScale = 0.05f;         // how far the lightning sways, as a part of its length
    float m_width = 60;                 // of the jitter, in units; the strip itself is half as wide
    float m_offset1 = 0, m_offset2 = 0; // radians; random, so that several don't sway alike
    PUBLISH(LightningArcEffect2, Component, m_meshRenderer, m_noiseScale, m_width)
};
