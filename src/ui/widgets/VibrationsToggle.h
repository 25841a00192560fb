/*
 * Connects a toggle button to a stored preference, which other code can read through a static
 * function without an instance.
 */
#pragma once

#include "platform/objects/Component.h"

class ToggleButton;

// The settings' switch for vibrations.
class VibrationsToggle : public Component {
public:
    static bool IsVibrationsTurnedOn();

protected:
    void OnStart() override;

private:
    void Toggle(ToggleButton& toggle);

    Ref<ToggleButton> m_vibrateToggle;
    PUBLISH(VibrationsToggle, Component, m_vibrateToggle)
};
