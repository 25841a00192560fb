#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

class Renderer;

// Light on a tile, drawn by meshes whose materials follow authored curves.

// A beam of light that stands on a tile, with rings that spread around it.
class TileGlowEffect : public BaseEffect {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Follow();
    Sequence Glow();

    Ref<Renderer> m_glowMesh, m_shockwaveMesh;
    float m_duration = 1;
    float m_speed = 1;
    Color m_innerColor, m_outerColor;
    Curve m_beamDissolve, m_shockwaveDissolve; // 1: all of it, 0: gone
    Curve m_glowBeamSize;                      // width of the beam, 1: all of its mesh
    Curve m_glowAnimationSpeed;                // of the beam's texture
    PUBLISH(TileGlowEffect, BaseEffect, m_glowMesh, m_shockwaveMesh, m_duration, m_speed, m_innerColor, m_outerColor,
            m_beamDissolve, m_shockwaveDissolve, m_glowBeamSize, m_glowAnimationSpeed)
    SET_BY_BOOSTERS(TileGlowEffect, ("duration", m_duration), ("speed", m_speed), ("innerColor", m_innerColor),
                    ("outerColor", m_outerColor), ("beamDissolve", m_beamDissolve),
                    ("shockwaveDissolve", m_shockwaveDissolve), ("glowBeamSize", m_glowBeamSize),
                    ("glowAnimationSpeed", m_glowAnimationSpeed))
};

// A glow around the edges of a tile that is discarded unless it is played in time. Moves with the tile's back.
class TileMeshGlowEffect : public BaseEffect {
public:
    EffectTargetType GetEffectTargetType() const override { return EffectTargetType::DiscardIfInHand; }

protected:
    void OnStart() override;

private:
    Sequence Glow();

    bool m_setOffset = true; // whether the texture moves
    Ref<Renderer> m_meshRenderer;
    float m_duration = 1;
    float m_speed = 1;
    Curve m_glowRadius;       // height of the flames around the tile
    Color m_color1, m_color2; // of the flames near the tile, and of their tips
    Curve m_dissolveCurve;    // 1: all of the glow, 0: gone
    Curve m_fadeCurve;        // the alpha, if `m_shouldFade`
    bool m_shouldFade = false;
    PUBLISH(TileMeshGlowEffect, BaseEffect, m_setOffset, m_meshRenderer, m_duration, m_speed, m_glowRadius, m_color1,
            m_color2, m_dissolveCurve, m_fadeCurve, m_shouldFade)
    SET_BY_BOOSTERS(TileMeshGlowEffect, ("duration", m_duration), ("speed", m_speed), ("glowRadius", m_glowRadius),
                    ("color1", m_color1), ("color2", m_color2), ("dissolveCurve", m_dissolveCurve))
};

// A halo that grows and shrinks. Templates of cards and rewards also contain it, and play it repeatedly.
class TileSimpleGlowEffect : public BaseEffect {
public:
    void Play() { StartSequence(Glow()); }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Follow();
    Sequence Glow();

    bool m_destroyWhenComplete = true; // false where the halo is played repeatedly
    Ref<Renderer> m_glowMesh;
    float m_duration = 1;
    float m_size = 200;
    Color m_innerColor, m_outerColor;
    Curve m_glowContour; // the halo's brightness, from the middle to the edge
    Curve m_glowScaleOverTime;
    PUBLISH(TileSimpleGlowEffect, BaseEffect, m_destroyWhenComplete, m_glowMesh, m_duration, m_size, m_innerColor,
            m_outerColor, m_glowContour, m_glowScaleOverTime)
    SET_BY_BOOSTERS(TileSimpleGlowEffect, ("duration", m_duration), ("size", m_size), ("innerColor", m_innerColor),
                    ("outerColor", m_outerColor), ("glowContour", m_glowContour),
                    ("glowScaleOverTime", m_glowScaleOverTime))
};
