#include "boosters/effects/VolatileEffect.h"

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

constexpr float BurstTime = 3;
constexpr float FadeTime = 0.6f;

struct Tremor {
    float duration;
    float strength;
    bool isForOwnerOnly; // the steam that follows it
};
constexpr std::array Tremors{Tremor{0.6f, 5, false}, Tremor{0.6f, 5, true}, Tremor{0.4f, 10, true},
                             Tremor{0.6f, 10, false}};

} // namespace

void VolatileEffect::OnStart()
{
    GameFlow::Instance()->OnTurnEnd.Add(this, &VolatileEffect::EndEffect);
    bool isPlaying = false;
    for (const Ref<SceneObject>& target : targets) {
        if (auto* tile = target ? target->GetComponent<ActiveLetterTile>() : nullptr) {
            PlayAnimation(*tile);
            isPlaying = true;
        }
        if (instanceType != EffectInstanceCount::One) break;
    }
    if (!isPlaying) DestroyWithDelay(0);
}

void VolatileEffect::PlayAnimation(ActiveLetterTile& tile)
{
    Transform& node = tile.GetAnimationNode();
    const Vector3 scale = tile.GetTransform().GetLocalScale();
    const Vector3 big = scale * Vector3(1.4f, 1.4f, 1);
    const Quaternion rotation = node.GetLocalRotation();

    m_steamParticles[5]->Play();
    GetObject().SetParent(&node.GetObject(), false);
    ParticleSystem& burst = SceneObject::Instantiate(*m_particleEffect, &tile.GetObject());
    burst.GetTransform().SetPosition(tile.GetTransform().GetPosition());
    burst.Play();
    burst.GetObject().DestroyLater(BurstTime);

    StartSequence(Shake(tile));
    // The tile's own: it must end in its place when the effect is over sooner.
    TweenSequence(node)
        .AppendInterval(0.7f)
        .Append(RotateLocalTo(node, Vector3(-20, 10, 0), 0.2f, Ease::InCubic))
        .AppendInterval(0.2f)
        .Append(RotateLocalTo(node, Vector3(-20, -5, 10), 0.2f, Ease::InCubic))
        .AppendInterval(0.3f)
        .Append(RotateLocalTo(node, Vector3(-20, 0, -5), 0.2f, Ease::InCubic))
        .AppendInterval(0.2f)
        .Append(RotateLocalTo(node, rotation, 0.5f, Ease::OutCubic));
    TweenSequence(node)
        .Append(PunchScale(node, Vector3(-0.2f), 0.2f))
        .Append(ScaleTo(node, big, 2, Ease::InOutSine))
        .Append(ScaleTo(node, big * 0.95f, 0.4f, Ease::InOutSine))
        .AppendInterval(0.1f)
        .Append(ScaleTo(node, scale, 0.5f, Ease::OutBounce));
}

Sequence VolatileEffect::Shake(Ref<ActiveLetterTile> tile)
{
    for (size_t i = 0; i < Tremors.size(); ++i) {
        const Tremor& tremor = Tremors[i];
        ShakePosition(tile->GetAnimationNode(), tremor.duration, tremor.strength, {.fadeOut = false})
            .SetEase(Ease::OutCubic);
        co_await Seconds(tremor.duration);
        if (!tile) co_return;
        if (!tremor.isForOwnerOnly || tile->GetOwner().IsLocalPlayer()) m_steamParticles[i]->Play();
    }
    m_steamParticles[4]->Play();
    tile->Refresh();
    StartSequence(Linger(tile));
}

Sequence VolatileEffect::Linger(Ref<ActiveLetterTile> tile)
{
    const Color back = tile->GetTilebackMesh().GetColor(), ground = tile->GetTilebackgroundMesh().GetColor();
    const auto blend = [&](float part) {
        tile->GetTilebackMesh().SetColor(Lerp(back, m_lingeringColor, part));
        tile->GetTilebackgroundMesh().SetColor(Lerp(ground, m_lingeringColor, part));
    };
    float part = 0;
    for (float time = 0; !m_endEffect && tile; co_await NextFrame()) {
        time += Time::Delta();
        part = 0.75f + 0.25f * std::sin(4 * time);
        blend(part);
    }
    for (float time = 0; time < FadeTime && tile; co_await NextFrame()) {
        time += Time::Delta();
        blend(part * (1 - std::min(time / FadeTime, 1.0f)));
    }
    if (tile) blend(0);
    DestroyWithDelay(0);
}
