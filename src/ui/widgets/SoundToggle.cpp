/*
 * Saves the player's choice as a preference and posts the matching mute or unmute event, on waking
 * and after each toggle.
 */
#include "ui/widgets/SoundToggle.h"

#include "platform/files/Preferences.h"
#include "platform/sound/Audio.h"
#include "ui/widgets/ToggleButton.h"

REGISTER_COMPONENT(SoundToggle)

void SoundToggle::OnWake() { Apply(); }

void SoundToggle::OnStart()
{
    m_soundToggle->OnToggle.Add(this, &SoundToggle::SoundToggleClicked);
    m_soundToggle->SetOn(IsSoundOn());
}

void SoundToggle::SoundToggleClicked(ToggleButton& toggle)
{
    // Must come before `Apply`, which reads the choice back from the preferences.
    Preferences::Current().Set(m_key, int64_t{toggle.IsOn()});
    Apply();
    Preferences::Current().Save();
}

// On until the player has chosen.
bool SoundToggle::IsSoundOn() const { return Preferences::Current().Get(m_key, int64_t{1}) != 0; }

void SoundToggle::Apply() const { Audio::Post(IsSoundOn() ? "AUDIO_UNMUTE" : "AUDIO_MUTE"); }
