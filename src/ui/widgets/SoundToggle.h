#pragma once

#include "platform/objects/Component.h"

#include <string>

class ToggleButton;

// The settings' switch for all sound. It also applies the saved choice as soon as it wakes, which must be before the
// first sound of its scene.
class SoundToggle : public Component {
protected:
    void OnWake() override;
    void OnStart() override;

private:
    void SoundToggleClicked(ToggleButton& toggle);
    bool IsSoundOn() const;
    void Apply() const;

    Ref<ToggleButton> m_soundToggle;
    std::string m_key; // of the preference
    PUBLISH(SoundToggle, Component, m_soundToggle, m_key)
};
