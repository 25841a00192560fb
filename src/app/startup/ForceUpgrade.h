#pragma once

#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class TextMesh;

// Covers a game that is too old with a panel. All that players can do there is to open the store with the new version.
class ForceUpgrade : public Component {
public:
    // For a game that is too old for the backend.
    void ShowForceUpgrade();
    // For a game that is too old for the player's document, since a later version on another device has written it.
    void ShowForceUpdateDeviceSync();
    void OnClickUpgrade();

protected:
    void OnWake() override;

private:
    void ShowPanel();

    Ref<SceneObject> m_forceUpgrade; // the panel
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_contentText;
    Ref<TextMesh> m_buttonText;
    Ref<ClickableItem> m_clickOnButton; // opens the store
    PUBLISH(ForceUpgrade, Component, m_forceUpgrade, m_title, m_contentText, m_buttonText, m_clickOnButton)
};
