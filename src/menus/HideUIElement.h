#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <string>
#include <vector>

class BoxCollider;
class ClickableItem;
class SceneObject;
class Transform;

// Keeps a part of the menus away from players below a level, and shows it to them once they get there.
class HideUIElement : public Component {
public:
    const std::string& GetKey() const { return m_key; }

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void OnConfig();
    bool IsUnlocked() const;
    void HideUIIfNeeded();
    void UpdateUI();
    void MoveAway();
    void MoveBack();
    void ShowBadge(SceneObject& object) const;

    // Where a moved object came from.
    struct Place {
        Ref<SceneObject> parent;
        Vector3 position; // within it
    };

    int m_showOnLevel = 0;
    std::vector<Ref<SceneObject>> m_objectsToHide;
    std::vector<Ref<Component>> m_scriptsToTurnOff;
    std::string m_keyForServerConfig; // the backend's level for it replaces `m_showOnLevel`; may be empty
    std::string m_key;                // of the preference: 0 while it is locked, 1 once it has been shown
    float m_showDelay = 2;
    bool m_showBadgeWhenUnlock = false;
    Ref<SceneObject> m_notificationBadge; // a template
    Ref<ClickableItem> m_UiItemForBadge;  // a click on it removes the badge
    Ref<BoxCollider> m_notificationAnchors;
    std::vector<Ref<SceneObject>> m_objectsToMove; // they lie elsewhere while the part is locked
    std::vector<Vector3> m_newPosition;            // where they lie then, relative to the new parent if there is one
    std::vector<Ref<SceneObject>> m_newParent;
    std::vector<Place> m_originalPlaces; // empty unless they are moved
    PUBLISH(HideUIElement, Component, m_showOnLevel, m_objectsToHide, m_scriptsToTurnOff, m_keyForServerConfig, m_key,
            m_showDelay, m_showBadgeWhenUnlock, m_notificationBadge, m_UiItemForBadge, m_notificationAnchors,
            m_objectsToMove, m_newPosition, m_newParent)
};
