/*
 * Runs three timed glows on a tile. Each `OnStart` starts a `Glow` coroutine that adds up frame
 * times, turns them into a fraction of `m_duration`, and writes what the curves give there to a
 * material or a scale. The beam and the halo copy the tile's position on every update, while the
 * edge glow joins the tile's object tree and needs no `OnUpdate`. When its time is over, a glow
 * destroys itself, except a halo that is kept for replay.
 */
#include "boosters/effects/TileGlowEffects.h"

#include "effects/GlowContour.h"
#include "platform/drawing/Renderer.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "profile/TilebackLoader.h"

REGISTER_COMPONENT(TileGlowEffect)
REGISTER_COMPONENT(TileMeshGlowEffect)
REGISTER_COMPONENT(TileSimpleGlowEffect)

namespace {

constexpr float WaveStart = 2, WaveSpeed = 2; // how far the rings have moved at the start, and move per second

} // namespace

// ---- beam ----

void TileGlowEffect::OnStart()
{
    Follow();
    Material& beam = m_glowMesh->GetMaterial();
    beam.SetColor("_Color1", m_outerColor);
    beam.SetColor("_Color2", m_innerColor);
    m_shockwaveMesh->GetMaterial().SetColor("_Color1", m_outerColor);
    StartSequence(Glow());
}

void TileGlowEffect::OnUpdate() { Follow(); }

void TileGlowEffect::Follow()
{
    if (const SceneObject* tile = GetFirstTarget())
        GetTransform().SetPosition(tile->GetTransform().GetPosition() + Vector3(0, 0, -20));
}

Sequence TileGlowEffect::Glow()
{
    Material &beam = m_glowMesh->GetMaterial(), &wave = m_shockwaveMesh->GetMaterial();
    float offset = 0;
    // Time is added before it is used, so the last step can pass 1: with a duration of 1 and
    // frames of 0.3 s, `done` is 0.3, 0.6, 0.9, 1.2. A duration of 0 skips the loop, and with it
    // the division.
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        wave.SetFloat("_DistanceOffset", WaveSpeed * time * m_speed + WaveStart);
        wave.SetFloat("_DissolveValue", m_shockwaveDissolve.At(done));
        beam.SetFloat("_DissolveValue", m_beamDissolve.At(done));
        beam.SetFloat("_WaveWidth2", m_glowBeamSize.At(done)); // the width of the beam
        // Summed frame by frame because the curve changes the speed: total time multiplied by the
        // current speed could throw the texture back when the curve falls.
        offset += Time::Delta() * m_speed * m_glowAnimationSpeed.At(done);
        beam.SetVector("_TextureOffset", Vector4(offset, 0.05f * offset, 0, 0));
    }
    DestroyWithDelay(0);
}

// ---- edges ----

void TileMeshGlowEffect::OnStart()
{
    const SceneObject* tile = GetFirstTarget();
    const auto* back = tile ? tile->GetComponentInChildren<TilebackLoader>(IncludeInactive) : nullptr;
    if (!back) {
        DestroyWithDelay(0);
        return;
    }
    // Placed beside the back, under the same parent, with the glow's own local offset kept.
    GetObject().SetParent(back->GetObject().GetParent(), KeptTransform::Local);
    GetObject().SetLayerOfTree(back->GetObject().GetLayer());
    StartSequence(Glow());
}

Sequence TileMeshGlowEffect::Glow()
{
    Material& glow = m_meshRenderer->GetMaterial();
    const float offset = Random::Range(0.0f, 1.0f);
    glow.SetColor("_Color1", m_color1);
    glow.SetColor("_Color2", m_color2);
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        const float done = time / m_duration;
        // The speed is constant here, so a product is enough. The random start keeps glows that
        // begin together from looking alike.
        if (m_setOffset) glow.SetVector("_TextureOffset", Vector4(offset + time * m_speed, 0, 0, 0));
        glow.SetFloat("_DistanceOffset", m_glowRadius.At(done)); // the height of the flames
        glow.SetFloat("_DissolveValue", m_dissolveCurve.At(done));
        if (m_shouldFade) glow.SetColor("_Color", glow.GetColor("_Color").WithAlpha(m_fadeCurve.At(done)));
    }
    DestroyWithDelay(0);
}

// ---- halo ----

void TileSimpleGlowEffect::OnStart()
{
    Follow();
    Play();
}

void TileSimpleGlowEffect::OnUpdate() { Follow(); }

void TileSimpleGlowEffect::Follow()
{
    // Without a target the halo stays where it is.
    if (const SceneObject* tile = GetFirstTarget()) GetTransform().SetPosition(tile->GetTransform().GetPosition());
}

Sequence TileSimpleGlowEffect::Glow()
{
    Material& halo = m_glowMesh->GetMaterial();
    halo.SetTexture("_ContourTex", BakeContour(m_glowContour));
    halo.SetColor("_InnerColor", m_innerColor);
    halo.SetColor("_OuterColor", m_outerColor);
    for (float time = 0; time < m_duration; co_await NextFrame()) {
        time += Time::Delta();
        m_glowMesh->GetTransform().SetLocalScale(m_size * m_glowScaleOverTime.At(time / m_duration));
    }
    if (m_destroyWhenComplete) DestroyWithDelay(0);
}
