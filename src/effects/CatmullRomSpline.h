#pragma once

#include "effects/CatmullRomCurve.h"
#include "platform/objects/Component.h"

#include <cstdint>

class MeshRenderer;

// A strip along a curve. Its mesh is rebuilt every frame, as the curve's points may change. The strip can cover only a
// part of the curve, and slide along it.
class CatmullRomSpline : public Component {
public:
    void CreateSpline(std::vector<Vector3> controlPoints) { m_curve.CreateSpline(std::move(controlPoints)); }
    CatmullRomCurve& GetCurve() { return m_curve; }

    // Sets where the strip begins on the curve, and its length, both in segments of the curve.
    void SetStartAndLength(float start, float length);

protected:
    void OnLateUpdate() override;

private:
    void UpdateMesh(float spriteStart, float spriteLength);

    Ref<MeshRenderer> meshRenderer;
    int32_t nrOfSegments = 8; // of the strip, not of the curve
    float splineStart = 0;
    float splineLength = 1;
    float splineWidth = 0.1f; // to each side
    float uvScale = 1;        // how much of the texture's height the strip shows …
    float uvOffset = 0;       // … and from where
    bool uvFlip = false;      // mirrors the texture across the strip

    CatmullRomCurve m_curve;
    PUBLISH(CatmullRomSpline, Component, meshRenderer, nrOfSegments, splineStart, splineLength, splineWidth, uvScale,
            uvOffset, uvFlip)
};
