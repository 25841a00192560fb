#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <string>
#include <vector>

class BoxCollider;
class ClickableItem;
class SceneObject;
class Transform;

// Hides a part of the menus from players below a certain level, and shows it once they reach that level.
class HideUIElement : public Component {
public:
    const std::string& GetKey() const { return m_key; }

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Refresh();
    bool IsUnlocked() const;
    void HideUIIfNeeded();
    void UpdateUI(); // shows the part if it is due
    void MoveAway();
    void MoveBack();
    void ShowBadge(SceneObject& object) const;

    // Where a moved object came from.
    struct Place {
        Ref<SceneObject> parent;
        Vector3 position; // within it
    };

    int m_showOnLevel = 0; // the player's level from which on the part is shown
    std::vector<Ref<SceneObject>> m_objectsToHide;
    std::vector<Ref<Component>> m_scriptsToTurnOff;
    // If not empty, the backend's settings may have a level under this key. It replaces `m_showOnLevel`.
    std::string m_keyForServerConfig;
    std::string m_key;     // of the preference that is 0 while the part is locked, and 1 once it has been shown
    float m_showDelay = 2; // seconds
    bool m_showBadgeWhenUnlock = false;
    Ref<SceneObject> m_notificationBadge;          // a template
    Ref<ClickableItem> m_UiItemForBadge;           // a click on it removes the badge
    Ref<BoxCollider> m_notificationAnchors;        // the badge lies in a corner of it
    std::vector<Ref<SceneObject>> m_objectsToMove; // objects that lie elsewhere while the part is locked
    std::vector<Vector3> m_newPosition;            // in the new parent; in the world for objects without one
    std::vector<Ref<SceneObject>> m_newParent;     // of each moved object; may be shorter than `m_objectsToMove`
    std::vector<Place> m_originalPlaces;           // of `m_objectsToMove`; empty unless they are moved
    PUBLISH(HideUIElement, Component, m_showOnLevel, m_objectsToHide, m_scriptsToTurnOff, m_keyForServerConfig, m_key,
            m_showDelay, m_showBadgeWhenUnlock, m_notificationBadge, m_UiItemForBadge, m_notificationAnchors,
            m_objectsToMove, m_newPosition, m_newParent)
};
