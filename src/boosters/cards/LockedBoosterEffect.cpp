#include "boosters/cards/LockedBoosterEffect.h"

#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(LockedBoosterEffect)

void LockedBoosterEffect::OnStart()
{
    GetTransform().SetLocalScale(1.6f);
    ScaleTo(GetTransform(), 1, 0.35f, Ease::OutBounce);
}

void LockedBoosterEffect::AnimateOut()
{
    ShakeRotation(GetTransform(), 0.5f, {0, 0, 12});
    ScaleTo(GetTransform(), 0, 0.3f, Ease::InBack).SetDelay(0.5f).OnComplete(this, [this] { GetObject().Destroy(); });
}
