#pragma once

#include "platform/objects/Component.h"

class ClickableItem;

// Opens the settings of the running match.
class SettingsButton : public Component {
protected:
    void OnStart() override;

private:
    void ShowSettingsPopup();

    Ref<ClickableItem> m_uiItem;
    PUBLISH(SettingsButton, Component, m_uiItem)
};
