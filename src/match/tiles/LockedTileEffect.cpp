#include "match/tiles/LockedTileEffect.h"

#include "match/tiles/ActiveLetterTile.h"
#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(LockedTileEffect)

namespace {

constexpr float OpenTime = 3;
constexpr float FadeTime = 1;
constexpr float FallTime = 0.25f;
constexpr Vector3 Above{0, 200, 0};

} // namespace

void LockedTileEffect::OnStart()
{
    Transform& lock = GetTransform();
    const Vector3 place = lock.GetLocalPosition();
    lock.SetLocalPosition(place + Above);
    MoveLocalTo(lock, place, FallTime, Ease::InExpo).OnComplete(this, [this, &lock] {
        if (auto* tile = GetComponentInParent<ActiveLetterTile>()) tile->RumbleTile();
        TweenSequence(lock)
            .Append(RotateLocalTo(lock, Vector3(0, 0, 35), 0.2f, Ease::OutCubic))
            .Append(RotateLocalTo(lock, Vector3(0, 0, 10), 2.5f, Ease::OutElastic));
    });
}

void LockedTileEffect::AnimateOut(bool applyTileRotation, float delay)
{
    m_applyRotation = applyTileRotation;
    if (IsActiveAndEnabled())
        StartSequence(Open(delay));
    else
        GetObject().Destroy(); // nobody has seen it yet
}

Sequence LockedTileEffect::Open(float delay)
{
    co_await Seconds(delay);
    if (m_applyRotation) ShakeRotation(GetObject().GetParent()->GetTransform(), FadeTime, {0, 0, 8});
    GetObject().VisitComponents<Renderer>(false, [](Renderer& renderer) { AlphaTo(renderer, 0, FadeTime); });
    co_await Seconds(OpenTime);
    GetObject().Destroy();
}
