#include "boosters/effects/VolatileEffect.h"

#include "boosters/effects/EffectFactory.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/ParticleSystem.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <array>
#include <cmath>

REGISTER_COMPONENT(VolatileEffect)

namespace {

constexpr float BurstTime = 3; // until the last particles of the burst have gone
constexpr float FadeTime = 0.6f;

struct Tremor {
    float duration;
    float strength;
    bool hasSecretSteam; // only the tile's owner sees the steam that follows
};
constexpr std::array Tremors{Tremor{0.6f, 5, false}, Tremor{0.6f, 5, true}, Tremor{0.4f, 10, true},
                             Tremor{0.6f, 10, false}};

// Indices in `m_steamParticles`. The steam with the indices 0 to 3 follows the tremors.
constexpr size_t SteamAtEnd = 4, SteamAtStart = 5;

} // namespace

void VolatileEffect::OnStart()
{
    auto* tile = GetFirstTarget<ActiveLetterTile>();
    if (!tile) {
        DestroyWithDelay(0);
        return;
    }
    if (instanceType == EffectInstanceCount::One)
        for (size_t i = 1; i < targets.size(); ++i) { // every further tile gets an effect of its own
            BaseEffect* other =
                EffectFactory::InstantiateEffect("VolatileEffect", /*position=*/{0, 0, 0}, IsLocalPlayer());
            other->instanceType = EffectInstanceCount::OneForEachTarget;
            other->targets = {targets[i]};
        }
    GameFlow::Instance()->OnTurnEnd.Add(this, &VolatileEffect::EndEffect);
    PlayAnimation(*tile);
}

void VolatileEffect::PlayAnimation(ActiveLetterTile& tile)
{
    Transform& node = tile.GetAnimationNode();
    const Vector3 big(1.4f, 1.4f, 1);
    tile.ResetAnimationNode();
    m_steamParticles[SteamAtStart]->Play();
    GetObject().SetParent(&node.GetObject(), KeptTransform::Local);
    ParticleSystem& burst = SceneObject::Instantiate(*m_particleEffect, &tile.GetObject());
    burst.GetTransform().SetPosition(tile.GetTransform().GetPosition());
    burst.Play();
    burst.GetObject().DestroyLater(BurstTime);

    StartSequence(Shake(tile));
    // These tweens belong to the tile, not to the effect: the tile must come to rest even if the effect ends before.
    TweenSequence(node)
        .AppendInterval(0.7f)
        .Append(RotateLocalTo(node, Vector3(-20, 10, 0), 0.2f, Ease::InCubic))
        .AppendInterval(0.2f)
        .Append(RotateLocalTo(node, Vector3(-20, -5, 10), 0.2f, Ease::InCubic))
        .AppendInterval(0.3f)
        .Append(RotateLocalTo(node, Vector3(-20, 0, -5), 0.2f, Ease::InCubic))
        .AppendInterval(0.2f)
        .Append(RotateLocalTo(node, Vector3(0, 0, 0), 0.5f, Ease::OutCubic));
    TweenSequence(node)
        .Append(PunchScale(node, Vector3(-0.2f), /*duration=*/0.2f))
        .Append(ScaleTo(node, big, 2, Ease::InOutSine))
        .Append(ScaleTo(node, big * 0.95f, 0.4f, Ease::InOutSine))
        .AppendInterval(0.1f)
        .Append(ScaleTo(node, 1, 0.5f, Ease::OutBounce));
}

Sequence VolatileEffect::Shake(Ref<ActiveLetterTile> tile)
{
    for (size_t i = 0; i < Tremors.size(); ++i) {
        const Tremor& tremor = Tremors[i];
        ShakePosition(tile->GetAnimationNode(), tremor.duration, tremor.strength, {.fadeOut = false})
            .SetEase(Ease::OutCubic);
        co_await Seconds(tremor.duration);
        if (!tile) co_return;
        if (!tremor.hasSecretSteam || tile->GetOwner().IsLocalPlayer()) m_steamParticles[i]->Play();
    }
    m_steamParticles[SteamAtEnd]->Play();
    tile->Refresh(); // shows the new score
    StartSequence(GlowUntilTurnEnds(tile));
}

Sequence VolatileEffect::GlowUntilTurnEnds(Ref<ActiveLetterTile> tile)
{
    // The board isn't brought up to date while an effect holds the run's state, and the tile may glow for long.
    executionState = nullptr;
    m_tintedTile = tile;
    float strength = 0;
    for (float time = 0; !m_endEffect; co_await NextFrame()) {
        time += Time::Delta();
        strength = 0.75f + 0.25f * std::sin(4 * time);
        Tint(strength);
    }
    for (float time = 0; time < FadeTime; co_await NextFrame()) {
        time += Time::Delta();
        Tint(strength * (1 - std::min(time / FadeTime, 1.0f)));
    }
    DestroyWithDelay(0);
}

void VolatileEffect::Tint(float strength) const
{
    if (!m_tintedTile) return;
    const Color color = Lerp(Color(), m_lingeringColor, strength); // white at 0, which leaves the pictures as they are
    m_tintedTile->GetTilebackMesh().SetColor(color);
    m_tintedTile->GetTilebackgroundMesh().SetColor(color);
}
