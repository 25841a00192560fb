#pragma once

#include "platform/objects/Component.h"

#include <string>

class ToggleButton;

// The settings' switch for all sound. Stands in its scene before whatever is heard first, since it also applies what
// was chosen.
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
