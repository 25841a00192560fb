#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <string_view>

class BoxCollider;
class ClickableItem;
class TextMesh;

// A small text in the corner of a button, until the button is clicked.
class NotificationBadge : public Component {
public:
    void ShowBadge(const SceneObject& badge, ClickableItem& uiItem, BoxCollider& collider, std::string_view text);
    // If the badge is shown already, only its text changes.
    void ShowBadge(std::string_view text, bool animate = true);
    void HideBadge();

protected:
    void OnEnable() override;

private:
    void RemoveBadge();

    Ref<SceneObject> m_badgeTemplate; // is copied, never shown itself
    Ref<ClickableItem> m_uiItem;
    Ref<BoxCollider> m_collider;     // the badge sits in its upper right corner
    bool m_destroyWhenHidden = true; // this component, not only the badge
    float m_padding = 10;            // from the corner to the badge's middle, on both axes
    Ref<SceneObject> m_badge;
    Ref<TextMesh> m_indicator;
    bool m_isHiding = false;
    PUBLISH(NotificationBadge, Component, m_badgeTemplate, m_uiItem, m_collider, m_destroyWhenHidden, m_padding)
};
