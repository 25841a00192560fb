#include "boosters/effects/HeatwaveEffect.h"

#include "effects/screen/CameraEffects.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/objects/Time.h"

REGISTER_COMPONENT(HeatwaveEffect)

namespace {

constexpr float ParticlesFadeTime = 2;

void SetShockWave(float time, bool enabled)
{
    if (CameraEffects* effects = CameraEffects::Main()) effects->SetShockWave(time, enabled);
}

} // namespace

Sequence HeatwaveEffect::Spread()
{
    m_isSpreading = true;
    m_particles->Play();
    float time = 0; // passes `m_speed` times as fast as the real time
    for (; time < m_duration; co_await NextFrame()) {
        time += Time::Delta() * m_speed;
        m_particles->GetTransform().SetLocalScale(time * m_particleEmitterScaleFactor);
        SetShockWave(time, /*enabled=*/true);
    }
    m_isSpreading = false;
    SetShockWave(time, /*enabled=*/false);
    m_particles->Stop();
    DestroyWithDelay(ParticlesFadeTime);
}

void HeatwaveEffect::OnDestroy()
{
    if (m_isSpreading) SetShockWave(/*time=*/0, /*enabled=*/false); // otherwise the picture would stay distorted
}
