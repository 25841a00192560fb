/*
 * Reads from the preferences whether vibrations are on; without a stored value, they count as on.
 */
#pragma once

#include "platform/files/Preferences.h"
#include "platform/objects/Component.h"

// The settings' switch for vibrations.
class VibrationsToggle : public Component {
public:
    static bool IsVibrationsTurnedOn() { return Preferences::Current().Get("vibrationsOnKey", int64_t{1}) != 0; }

private:
    PUBLISH(VibrationsToggle, Component)
};
