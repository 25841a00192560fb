#pragma once

#include "platform/objects/Component.h"

class TextMesh;

// The settings tell who plays, and on which version: what a player's letter to the makers needs.
class SettingsPopup : public Component {
protected:
    void OnEnable() override;

private:
    Ref<TextMesh> m_versionLabel;
    PUBLISH(SettingsPopup, Component, m_versionLabel)
};
