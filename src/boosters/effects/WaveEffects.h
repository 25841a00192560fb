#pragma once

#include "boosters/effects/BaseEffect.h"
#include "platform/motion/Curve.h"

class ParticleSystem;
class Renderer;

// Effects of light that runs over the board.

// A ring that grows and fades. If each target has a ring of its own, the ring starts at its target.
class ShockWaveEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Grow();

    Ref<Renderer> m_shockWaveMesh;
    float m_duration = 0.6f;
    float m_targetSize = 1; // the radius when the progression is 1; a radius of 1 reaches the edge of the mesh
    Curve m_shockwaveProgression;
    float m_waveFrontWidth = 0.05f, m_waveBackWidth = 0.2f;
    Color m_waveInnerColor, m_waveOuterColor;
    Curve m_dissolveOverTime; // 1: whole, 0: gone
    PUBLISH(ShockWaveEffect, BaseEffect, m_shockWaveMesh, m_duration, m_targetSize, m_shockwaveProgression,
            m_waveFrontWidth, m_waveBackWidth, m_waveInnerColor, m_waveOuterColor, m_dissolveOverTime)
    SET_BY_BOOSTERS(ShockWaveEffect, ("duration", m_duration), ("targetSize", m_targetSize),
                    ("shockwaveProgression", m_shockwaveProgression), ("waveFrontWidth", m_waveFrontWidth),
                    ("waveBackWidth", m_waveBackWidth), ("waveInnerColor", m_waveInnerColor),
                    ("waveOuterColor", m_waveOuterColor), ("DissolveOverTime", m_dissolveOverTime))
};

// Frost spreads from the player's side over the whole screen, and melts.
class FrostWaveEffect : public BaseEffect {
public:
    void Execute() override;

protected:
    void OnStart() override;

private:
    Sequence Spread();
    Sequence Melt();
    Sequence Snow();

    Ref<Renderer> m_shockWave, m_afterGlowShockWave;
    Ref<ParticleSystem> m_snowSystem, m_mistSystem;
    Curve m_shockwaveProgression, m_fadeOutProgression; // over time, in seconds; each ends with its last key
    PUBLISH(FrostWaveEffect, BaseEffect, m_shockWave, m_afterGlowShockWave, m_snowSystem, m_mistSystem,
            m_shockwaveProgression, m_fadeOutProgression)
};

// A band of light that sweeps from `m_startPosition` to `m_endPosition`.
class ScannerGlowEffect : public BaseEffect {
protected:
    void OnStart() override;

private:
    Sequence Sweep();

    Ref<Renderer> m_glowMesh;
    float m_duration = 1;
    Vector2 m_size{750, 200}; // length and width of the band
    Color m_innerColor, m_outerColor;
    Curve m_glowContour; // the band's brightness, from its middle to its edge
    Curve m_glowIntensityOverTime, m_positionOverTime;
    Vector3 m_startPosition{0, 0, 0}, m_endPosition{0, 0, 0};
    PUBLISH(ScannerGlowEffect, BaseEffect, m_glowMesh, m_duration, m_size, m_innerColor, m_outerColor, m_glowContour,
            m_glowIntensityOverTime, m_positionOverTime, m_startPosition, m_endPosition)
    SET_BY_BOOSTERS(ScannerGlowEffect, ("duration", m_duration), ("size", m_size), ("innerColor", m_innerColor),
                    ("outerColor", m_outerColor), ("glowContour", m_glowContour),
                    ("glowIntensityOverTime", m_glowIntensityOverTime), ("startPosition", m_startPosition),
                    ("endPosition", m_endPosition), ("positionOverTime", m_positionOverTime))
};
