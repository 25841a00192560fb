/*
 * Drives a glow sprite from two values, opacity and size, which are set at once by rarity or moved
 * over time by a tween. While the opacity isn't zero, the frame update writes both to the sprite
 * and adds a flicker. At zero the update does nothing, so code that darkens the glow has to write
 * the alpha itself.
 */
#include "boosters/cards/BoosterCardRarityGlow.h"

#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"

#include <cmath>

REGISTER_COMPONENT(BoosterCardRarityGlow)

namespace {

constexpr float StartSize = 1.12f; // from which the glow shrinks as it appears
constexpr float Flicker = 0.04f;   // part of the brightness that comes and goes

} // namespace

void BoosterCardRarityGlow::OnWake()
{
    m_seed = Random::Range(0.0f, 10.0f);
    m_glow->SetAlpha(0);
}

void BoosterCardRarityGlow::OnUpdate()
{
    if (m_opacity == 0) return;
    const auto time = static_cast<float>(Time::Now()) + m_seed;
    // The product of the sines stays within -1 and 1, so at full opacity the alpha runs from 0.92
    // to 1.
    m_glow->SetAlpha(m_opacity * (1 - Flicker + Flicker * std::sin(3.1f * time) * std::sin(1.7f * time)));
    m_glow->GetTransform().SetLocalScale(m_size);
}

void BoosterCardRarityGlow::SetRarity(RarityLevel rarity, bool forceGlow)
{
    // A fade still running would overwrite the values set below.
    m_fade.Kill();
    m_size = 1;
    m_opacity = 0;
    if (rarity == RarityLevel::Epic) Show(m_epicColor);
    if (rarity == RarityLevel::Rare && forceGlow) Show(m_rareColor);
    m_glow->SetAlpha(m_opacity);
}

void BoosterCardRarityGlow::Show(Color color)
{
    m_glow->SetColor(color);
    m_opacity = 1;
}

void BoosterCardRarityGlow::SetRarityAnimated(RarityLevel rarity)
{
    if (rarity == RarityLevel::Epic) {
        // Alpha 0 keeps the glow dark during the delay, when the update skips it.
        m_glow->SetColor(m_epicColor.WithAlpha(0));
        AnimateIn();
    } else {
        SetRarity(rarity, /*forceGlow=*/false);
    }
}

void BoosterCardRarityGlow::AnimateIn()
{
    m_opacity = 0;
    m_size = StartSize;
    Fade(/*opacity=*/1, /*size=*/1, /*duration=*/0.5f, /*delay=*/0.5f);
}

void BoosterCardRarityGlow::AnimateOut() { Fade(/*opacity=*/0, m_size, /*duration=*/0.2f, /*delay=*/0); }

void BoosterCardRarityGlow::Fade(float opacity, float size, float duration, float delay)
{
    m_fade.Kill();
    // Starting values are captured now, so a fade that interrupts another continues from where
    // that one stopped.
    m_fade = TweenValue(*this, 0.0f, 1.0f, duration,
                        [this, opacity, size, fromOpacity = m_opacity, fromSize = m_size](float done) {
                            m_opacity = Lerp(fromOpacity, opacity, done);
                            m_size = Lerp(fromSize, size, done);
                            m_glow->SetAlpha(m_opacity);
                        })
                 .SetDelay(delay);
}

void BoosterCardRarityGlow::SetGrey(float grey) { m_glow->GetMaterial().SetColor("_Tint", {1, 1, 1, grey}); }
