/*
 * Animates three effects of light by writing new numbers into materials and transforms on every
 * frame: a ring that grows, frost that spreads and melts, and a band that sweeps along a line.
 * `OnStart` sets the starting values and then launches sequences that read curves as time passes.
 * Ring and band read their curves by the share of `m_duration` that has passed, the frost by
 * seconds up to a curve's last key. In each effect a single sequence also ends it, through
 * `DestroyWithDelay`.
 */
#include "boosters/effects/WaveEffects.h"

#include "effects/GlowContour.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <cmath>
#include <numbers>

REGISTER_COMPONENT(ShockWaveEffect)
REGISTER_COMPONENT(FrostWaveEffect)
REGISTER_COMPONENT(ScannerGlowEffect)

namespace {

constexpr float FullWidth = 5000; // of the ice, before it melts

} // namespace

// ---- ring ----

void ShockWaveEffect::OnStart()
{
    // A ring shared by several targets stays where it was created.
    if (instanceType == EffectInstanceCount::OneForEachTarget && !targets.empty() && targets[0])
        GetTransform().SetPosition(targets[0]->GetTransform().GetPosition());
    Material& ring = m_shockWaveMesh->GetMaterial();
    ring.SetFloat("_WaveWidth", m_waveBackWidth);
    ring.SetFloat("_WaveWidth2", m_waveFrontWidth);
    ring.SetColor("_Color1", m_waveInnerColor);
    ring.SetColor("_Color2", m_waveOuterColor);
    StartSequence(Grow());
}

Sequence ShockWaveEffect::Grow()
{
    Material& ring = m_shockWaveMesh->GetMaterial();
    // Time moves on before the curves are read, so `done` can pass 1 in the last frame: 0.6
    // seconds in frames of 0.25 give about 0.42, 0.83 and 1.25. A duration of 0 skips the loop,
    // and so the division.
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        const float remaining = m_dissolveOverTime.At(done);
        ring.SetFloat("_DistanceOffset", m_shockwaveProgression.At(done) * m_targetSize); // the radius
        // With 0.5 remaining, this is 0.75 and the opacity 0.25.
        ring.SetFloat("_DissolveValue", 0.5f * remaining + 0.5f); // at 0.5, the inner colour is gone
        ring.SetFloat("_Opacity", 0.5f * remaining);              // 0.5 is fully opaque
    }
    DestroyWithDelay(0.1f);
}

// ---- frost ----

void FrostWaveEffect::OnStart()
{
    for (const auto& [ring, width] : {std::pair{m_shockWave, 430.0f}, {m_afterGlowShockWave, 1600.0f}}) {
        Material& material = ring->GetMaterial();
        material.SetVector("_ShockWaveCenter", Vector4(0, -650, 0, 0)); // at the lower edge of the screen
        material.SetFloat("_DistanceOffset", 0);
        material.SetFloat("_WaveWidth", width); // of the ice behind the edge; `Melt` changes that of the afterglow
        material.SetFloat("_WaveWidth2", 25);   // of the ice in front of the edge
    }
    Execute();
}

// The three sequences run side by side, but only `Melt` ends the effect. If the last key of
// `m_fadeOutProgression` is at 3 seconds, about 7 remain for the spreading and the snow.
void FrostWaveEffect::Execute()
{
    StartSequence(Spread());
    StartSequence(Melt());
    StartSequence(Snow());
}

Sequence FrostWaveEffect::Spread()
{
    for (float time = 0; time < m_shockwaveProgression.GetLastTime(); co_await NextFrame()) {
        time += Time::Delta();
        const float radius = 2000 * m_shockwaveProgression.At(time);
        m_shockWave->GetMaterial().SetFloat("_DistanceOffset", radius);
        m_afterGlowShockWave->GetMaterial().SetFloat("_DistanceOffset", radius - 4); // a little behind the wave
    }
}

Sequence FrostWaveEffect::Melt()
{
    Material& glow = m_afterGlowShockWave->GetMaterial();
    glow.SetFloat("_WaveWidth", FullWidth);
    for (float time = 0; time < m_fadeOutProgression.GetLastTime(); co_await NextFrame()) {
        time += Time::Delta();
        glow.SetFloat("_WaveWidth", FullWidth * m_fadeOutProgression.At(time));
        glow.SetFloat("_GlimmerAnimation", time);
    }
    DestroyWithDelay(4); // until the last flakes have gone
}

Sequence FrostWaveEffect::Snow()
{
    co_await Seconds(0.5f);
    m_snowSystem->Play();
    m_mistSystem->Play();
}

// ---- band ----

void ScannerGlowEffect::OnStart()
{
    const Vector3 way = m_endPosition - m_startPosition;
    Transform& band = m_glowMesh->GetTransform();
    band.SetLocalPosition(m_startPosition);
    band.SetLocalScale({m_size, 1});
    // Turns the band's y axis, its width, into the direction of travel, so that its length lies
    // across it. A way of (100, 0) gives -90 degrees.
    band.SetEulerAngles({0, 0, std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>});
    Material& material = m_glowMesh->GetMaterial();
    material.SetTexture("_ContourTex", BakeContour(m_glowContour));
    material.SetColor("_InnerColor", m_innerColor);
    material.SetColor("_OuterColor", m_outerColor);
    StartSequence(Sweep());
}

Sequence ScannerGlowEffect::Sweep()
{
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        // The curve sets the pace: a value of 0.5 at `done` 0.25 puts the band halfway after a
        // quarter of the time.
        m_glowMesh->GetTransform().SetPosition(Lerp(m_startPosition, m_endPosition, m_positionOverTime.At(done)));
        m_glowMesh->GetMaterial().SetFloat("_Intensity", m_glowIntensityOverTime.At(done));
    }
    DestroyWithDelay(0);
}
