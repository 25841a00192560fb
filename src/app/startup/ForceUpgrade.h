#pragma once

#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class TextMesh;

// Covers a game that is too old for its backend. It only leads to the new version.
class ForceUpgrade : public Component {
public:
    void ShowForceUpgrade();
    void ShowForceUpdateDeviceSync();
    void OnClickUpgrade();

protected:
    void OnWake() override;

private:
    void ShowPanel();

    Ref<SceneObject> m_forceUpgrade;
    Ref<TextMesh> m_title;
    Ref<TextMesh> m_contentText;
    Ref<TextMesh> m_buttonText;
    Ref<ClickableItem> m_clickOnButton;
    PUBLISH(ForceUpgrade, Component, m_forceUpgrade, m_title, m_contentText, m_buttonText, m_clickOnButton)
};
