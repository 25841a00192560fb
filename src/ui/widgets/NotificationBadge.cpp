#include "ui/widgets/NotificationBadge.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(NotificationBadge)

void NotificationBadge::ShowBadge(const SceneObject& badge, ClickableItem& uiItem, BoxCollider& collider,
                                  std::string_view text)
{
    m_badgeTemplate = const_cast<SceneObject*>(&badge); // is only copied
    m_uiItem = uiItem;
    m_collider = collider;
    ShowBadge(text);
}

void NotificationBadge::ShowBadge(std::string_view text, bool animate)
{
    // Without animation, the badge doesn't sit in the button's corner, but always here.
    constexpr Vector3 PositionWithoutAnimation{40, 40, 0};

    m_isHiding = false;
    m_uiItem->OnClick.Remove(this, &NotificationBadge::HideBadge); // of an earlier call
    m_uiItem->OnClick.Add(this, &NotificationBadge::HideBadge);
    if (!m_badge) {
        m_badge = SceneObject::Instantiate(*m_badgeTemplate, &GetObject());
        const Vector3 size = m_collider->GetBounds().GetSize();
        m_badge->GetTransform().SetLocalPosition({size.x / 2 - m_padding, size.y / 2 - m_padding, 0});
    }
    if (!m_indicator) m_indicator = m_badge->GetComponentInChildren<TextMesh>(IncludeInactive);
    m_indicator->SetText(text);
    if (animate)
        SceneObjectExtensions::CustomActivate(*m_badge, /*active=*/true);
    else // a new badge is active already
        m_badge->GetTransform().SetLocalPosition(PositionWithoutAnimation);
}

void NotificationBadge::HideBadge()
{
    if (!m_badge) return;
    m_isHiding = true;
    constexpr float NoDelay = 0;
    SceneObjectExtensions::CustomActivate(*m_badge, /*active=*/false, NoDelay, [badge = Ref(this)] {
        if (badge) badge->RemoveBadge();
    });
}

// The click that hides the badge may have hidden the whole screen, too, before the badge was removed.
void NotificationBadge::OnEnable()
{
    if (m_isHiding) RemoveBadge();
}

void NotificationBadge::RemoveBadge()
{
    m_isHiding = false;
    if (m_uiItem) m_uiItem->OnClick.Remove(this, &NotificationBadge::HideBadge);
    m_badge->Destroy();
    if (m_destroyWhenHidden) SceneObject::Destroy(*this); // only this component
}
