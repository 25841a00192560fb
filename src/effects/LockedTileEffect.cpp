/*
 * Removes the lock from a tile: after a delay it fades the object's renderers, can shake the
 * parent, and at last destroys the object. An inactive object is destroyed at once, without the
 * delay.
 */
#include "effects/LockedTileEffect.h"

#include "platform/drawing/Renderer.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(LockedTileEffect)

namespace {

constexpr float OpenTime = 3;
constexpr float FadeTime = 1;

} // namespace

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
    // The shake and the fade run meanwhile. They take one second, so they end before the object
    // goes.
    co_await Seconds(OpenTime);
    GetObject().Destroy();
}
