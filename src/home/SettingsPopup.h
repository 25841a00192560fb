#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class LayoutController;
class LinkDevicePopup;
class SceneObject;
class TextMesh;

namespace ZelCenterTool {
struct ZelCenterEventArgs;
}

// The settings: switches, help, the move to another device, and for questions to the support the player's id and the
// game's version.
class SettingsPopup : public Component {
protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void ShowZelCenter();
    void ShowPrivacy();
    void BlockWhileHelpIsOpen(const ZelCenterTool::ZelCenterEventArgs& event);
    void ShowLinkDevice();

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_versionLabel;
    Ref<ClickableItem> m_helpButton;
    Ref<ClickableItem> m_privacyButton;
    Ref<ClickableItem> m_linkDeviceButton;
    Ref<SceneObject> m_interactionBlocker; // covers the settings while the help centre is open
    Ref<SceneObject> m_settingsContent;
    Ref<LinkDevicePopup> m_linkDevice;
    Ref<SceneObject> m_vibrations; // the row, hidden on devices that can't vibrate
    Ref<LayoutController> m_rows;
    PUBLISH(SettingsPopup, Component, m_title, m_versionLabel, m_helpButton, m_privacyButton, m_linkDeviceButton,
            m_interactionBlocker, m_settingsContent, m_linkDevice, m_vibrations, m_rows)
};
