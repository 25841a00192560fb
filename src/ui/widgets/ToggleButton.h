#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

class ClickableItem;

// A switch. For each of its two states, another object is shown.
class ToggleButton : public Component {
public:
    // Raised when the player has switched the button, not by `SetOn`.
    Event<ToggleButton&> OnToggle;

    bool IsOn() const { return m_isOn; }
    void SetOn(bool on);

protected:
    void OnStart() override;

private:
    void Click();

    Ref<ClickableItem> m_uiItem;
    Ref<SceneObject> m_on;
    Ref<SceneObject> m_off;
    bool m_isOn = true;
    PUBLISH(ToggleButton, Component, m_uiItem, m_on, m_off, m_isOn)
};
