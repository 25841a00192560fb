/*
 * Keeps parts of the screen hidden, switched off or moved aside until the player reaches a level,
 * then reveals them once. Every trigger runs the hiding step and then the showing step; at most
 * one of them acts, since they need opposite answers from `IsUnlocked`. The preference under
 * `m_key` remembers whether the reveal has happened.
 */
#include "menus/HideUIElement.h"

#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/widgets/NotificationBadge.h"

#include <algorithm>

REGISTER_COMPONENT(HideUIElement)

void HideUIElement::OnStart()
{
    GameConfigMethods::OnGameConfigReceive().Add(this, &HideUIElement::Refresh);
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { Refresh(); });
    Refresh();
}

void HideUIElement::OnEnable()
{
    HideUIIfNeeded();
    UpdateUI();
}

// The level is fetched first because both steps compare against it. Without a key, or if the
// content is not locked, the level stays as it was.
void HideUIElement::Refresh()
{
    // "Locked" content is what the backend's settings unlock at a certain level, reached or not.
    if (!m_keyForServerConfig.empty() && GameConfigMethods::IsContentLocked(m_keyForServerConfig))
        m_showOnLevel = GameConfigMethods::GetLevelForLockedContent(m_keyForServerConfig);
    HideUIIfNeeded();
    UpdateUI();
}

// Needs a player, so callers check for one first.
bool HideUIElement::IsUnlocked() const { return UserMethods::Player()->GetLevel() >= m_showOnLevel; }

void HideUIElement::HideUIIfNeeded()
{
    if (!UserMethods::Player() || !UserMethods::LoggedIn() || IsUnlocked()) return;
    Preferences::Current().Set(m_key, int64_t{0}); // 0: hidden, 1: shown
    for (const Ref<SceneObject>& object : m_objectsToHide)
        object->SetActive(false);
    for (const Ref<Component>& script : m_scriptsToTurnOff)
        script->SetEnabled(false);
    if (m_originalPlaces.empty()) MoveAway(); // unless the objects have been moved already
}

// Shows the hidden part once the player has reached its level.
void HideUIElement::UpdateUI()
{
    Preferences& preferences = Preferences::Current();
    // A key that was never stored reads as 0, so a player who already has the level gets the
    // reveal too.
    if (!UserMethods::Player() || !UserMethods::LoggedIn() || preferences.Get(m_key, int64_t{0}) != 0 || !IsUnlocked())
        return; // not yet, or shown already
    preferences.Set(m_key, int64_t{1});
    for (const Ref<SceneObject>& object : m_objectsToHide)
        SceneObjectExtensions::CustomActivate(*object, true, m_showDelay, [this, object] {
            if (m_showBadgeWhenUnlock) ShowBadge(*object);
        });
    for (const Ref<Component>& script : m_scriptsToTurnOff)
        script->SetEnabled(true);
    MoveBack();
}

void HideUIElement::ShowBadge(SceneObject& object) const
{
    object.AddComponent<NotificationBadge>().ShowBadge(*m_notificationBadge, *m_UiItemForBadge, *m_notificationAnchors,
                                                       "!");
}

void HideUIElement::MoveAway()
{
    // Objects and positions are paired by index; surplus entries of the longer list are ignored.
    for (size_t i = 0; i < std::min(m_objectsToMove.size(), m_newPosition.size()); ++i) {
        SceneObject& object = *m_objectsToMove[i];
        m_originalPlaces.push_back({object.GetParent(), object.GetTransform().GetLocalPosition()});
        // With two positions but one parent, the first is local to that parent, and the second is
        // a world position under the old parent.
        if (i < m_newParent.size()) {
            object.SetParent(m_newParent[i].Get());
            object.GetTransform().SetLocalPosition(m_newPosition[i]);
        } else {
            object.GetTransform().SetPosition(m_newPosition[i]);
        }
    }
}

void HideUIElement::MoveBack()
{
    for (size_t i = 0; i < m_originalPlaces.size(); ++i) {
        // The parent goes first, as the saved position is relative to it.
        m_objectsToMove[i]->SetParent(m_originalPlaces[i].parent.Get());
        m_objectsToMove[i]->GetTransform().SetLocalPosition(m_originalPlaces[i].position);
    }
    // An empty list lets `HideUIIfNeeded` move the objects away again, should the required level
    // rise above the player's.
    m_originalPlaces.clear();
}
