/*
 * Lends a pack from another screen to the popup and returns it to the place it left. SetPack
 * chooses the object, FlyIn notes its home and detaches it, and FlyBack or ReturnOpened brings it
 * back. Both ways home end in PutBack, and m_isAway tells whether the noted place, scale and light
 * are still to be restored.
 */
#include "collection/packs/PackFlight.h"

#include "collection/packs/BoosterPack.h"
#include "platform/drawing/Sprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "ui/display/TWUtils.h"

REGISTER_COMPONENT(PackFlight)

void PackFlight::SetPack(SceneObject& pack, bool activatesAtHome)
{
    // Comes before m_objectToAnimate changes, since PutBack works on the pack that it still names.
    PutBack();
    m_objectToAnimate = pack;
    m_activatesAtHome = activatesAtHome;
}

BoosterPack* PackFlight::GetPack() const
{
    return m_objectToAnimate ? m_objectToAnimate->GetComponentInChildren<BoosterPack>(true) : nullptr;
}

Sprite* PackFlight::GetLight() const
{
    return m_objectToAnimate->GetChildCount() > 1 ? m_objectToAnimate->GetChild(1).GetComponent<Sprite>() : nullptr;
}

Tween PackFlight::FlyIn()
{
    if (!m_objectToAnimate) return {};
    Leave();
    Transform& pack = m_objectToAnimate->GetTransform();
    const Vector3 place = m_cardPosition->GetPosition();
    // The depth changes at once, so that the flight itself only runs across x and y.
    pack.SetPosition({pack.GetPosition().x, pack.GetPosition().y, place.z});
    if (Sprite* light = GetLight()) AlphaTo(*light, 0, m_animationSpeed);
    ScaleTo(pack, m_scaleFactorRandomCard, m_animationSpeed, Ease::InOutCubic);
    if (BoosterPack* model = GetPack()) model->SwingIn(m_animationSpeed);
    return MoveTo(pack, place, m_animationSpeed, Ease::InOutCubic);
}

void PackFlight::Leave()
{
    // A second FlyIn must not note the popup as the pack's home. The values below are read before
    // SetParent, which would change them.
    if (m_isAway) return;
    m_isAway = true;
    SceneObject& pack = *m_objectToAnimate;
    m_home = pack.GetParent();
    m_originalPlace = pack.GetSiblingIndex();
    m_originalPosOfImage = pack.GetTransform().GetLocalPosition();
    m_originalScaleOfImage = pack.GetTransform().GetLocalScale();
    if (const Sprite* light = GetLight()) m_originalAlpha = light->GetAlpha();
    pack.SetParent(nullptr);
    pack.SetActive(true);
    TWUtils::ChangeObjectsToMainPopupLayer(pack);
}

void PackFlight::FlyBack()
{
    if (!m_isAway || !m_objectToAnimate || !m_home) return PutBack();
    const Transform& home = m_home->GetTransform();
    Transform& pack = m_objectToAnimate->GetTransform();
    KillTweens(pack);
    if (Sprite* light = GetLight()) AlphaTo(*light, m_originalAlpha, m_animationSpeed);
    // The pack has no parent now, so its local place must be turned into a world position.
    const Vector3 place = home.TransformPoint(m_originalPosOfImage);
    MoveTo(pack, {place.x, place.y, pack.GetPosition().z}, m_animationSpeed, Ease::InCubic);
    // Without a parent, the home's scale has to be multiplied in: 0.5 in a home scaled by 2
    // becomes 1.
    ScaleTo(pack, home.GetScale() * m_originalScaleOfImage, m_animationSpeed, Ease::InCubic)
        .OnComplete(this, &PackFlight::PutBack);
}

void PackFlight::ReturnOpened()
{
    constexpr float Time = 1;

    if (!m_isAway) return;
    // First home, then to zero size: PutBack sets the original scale and would undo the shrinking.
    PutBack();
    if (!m_objectToAnimate) return;
    m_objectToAnimate->GetTransform().SetLocalScale(0);
    ScaleTo(m_objectToAnimate->GetTransform(), m_originalScaleOfImage, Time, Ease::OutExpo);
}

// The list may have been filled anew meanwhile: then it has a pack already, and this one is left over.
void PackFlight::PutBack()
{
    if (!m_isAway) return;
    m_isAway = false;
    if (!m_objectToAnimate) return;
    SceneObject& pack = *m_objectToAnimate;
    if (!m_home) return pack.Destroy();
    KillTweens(pack);
    // The parent comes first, since the sibling index and the local values count from it.
    pack.SetParent(m_home.Get(), false);
    pack.SetSiblingIndex(m_originalPlace);
    pack.GetTransform().SetLocalPosition(m_originalPosOfImage);
    pack.GetTransform().SetLocalScale(m_originalScaleOfImage);
    if (Sprite* light = GetLight()) light->SetAlpha(m_originalAlpha);
    TWUtils::ChangeObjectsToDefaultLayer(pack);
    if (m_activatesAtHome) pack.SetActive(true);
}
