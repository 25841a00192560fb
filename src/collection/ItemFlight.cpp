/*
 * Lends a list's item to a popup and returns it to the same place. `FlyTo` records the parent,
 * sibling index, local position and scale, then detaches the item; `FlyBack` tweens it home and
 * ends in `PutBack`, which restores what was recorded. `m_isAway` is true in between and makes the
 * other two do nothing at other times.
 */
#include "collection/ItemFlight.h"

#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "ui/display/TWUtils.h"

#include <utility>

Tween ItemFlight::FlyTo(SceneObject& item, Vector3 position, float scale, float duration)
{
    // The fields hold the place of one item only, so an item that is still away goes home before
    // they are overwritten.
    PutBack();
    Transform& transform = item.GetTransform();
    m_item = item;
    m_parent = item.GetParent();
    m_siblingIndex = item.GetSiblingIndex();
    m_position = transform.GetLocalPosition();
    m_scale = transform.GetLocalScale();
    m_isAway = true;
    item.SetParent(nullptr);
    TWUtils::ChangeObjectsToMainPopupLayer(item);
    transform.SetPosition({Vector2(transform.GetPosition()), position.z}); // at the popup's depth from the start
    Audio::Post("CARD_CLICKED");
    ScaleTo(transform, Vector3(scale, scale, 1), duration, Ease::InCubic);
    return MoveTo(transform, position, duration, Ease::InCubic);
}

void ItemFlight::FlyBack(float duration, std::function<void()> done)
{
    if (!m_isAway || !m_item) return;
    Transform& transform = m_item->GetTransform();
    // The flight out may still be running and would pull against the flight home.
    KillTweens(transform);
    Audio::Post("CARD_DROPED");
    // Without its parent, which the list may have destroyed, the item stays where it is.
    const Transform& parent = m_parent ? m_parent->GetTransform() : transform;
    // The recorded position is relative to the parent, so converting it now finds the right place
    // even if the list has scrolled meanwhile.
    const Vector3 position = m_parent ? parent.TransformPoint(m_position) : transform.GetPosition();
    ScaleTo(transform, m_scale * parent.GetScale(), duration, Ease::InCubic); // as large as in the list
    MoveTo(transform, Vector3(Vector2(position), transform.GetPosition().z), duration, Ease::InCubic)
        .OnComplete([this, done = std::move(done)] {
            PutBack();
            if (done) done();
        });
}

void ItemFlight::PutBack()
{
    // Clearing the flag at once makes a second call harmless, such as one after the popup has
    // already put the item back.
    if (!std::exchange(m_isAway, false) || !m_item) return;
    KillTweens(m_item->GetTransform());
    if (!m_parent) return m_item->Destroy(); // the item's cell in the list no longer exists
    m_item->SetParent(m_parent.Get(), KeptTransform::Local);
    m_item->SetSiblingIndex(m_siblingIndex);
    m_item->GetTransform().SetLocalPosition(m_position);
    m_item->GetTransform().SetLocalScale(m_scale);
    TWUtils::SetLayer(*m_item, m_parent->GetLayer());
}
