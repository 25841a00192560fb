#include "ui/widgets/SoundToggle.h"

#include "platform/files/Preferences.h"
#include "platform/sound/Audio.h"
#include "ui/widgets/ToggleButton.h"

REGISTER_COMPONENT(SoundToggle)

void SoundToggle::OnStart()
{
    m_soundToggle->OnToggle.Add(this, &SoundToggle::SoundToggleClicked);
    m_soundToggle->SetOn(Preferences::Current().Get(m_key, int64_t{1}) != 0);
    Apply();
}

void SoundToggle::SoundToggleClicked(ToggleButton& toggle)
{
    Preferences::Current().Set(m_key, int64_t{toggle.IsOn()});
    Apply();
    Preferences::Current().Save();
}

void SoundToggle::Apply() const { Audio::Post(m_soundToggle->IsOn() ? "AUDIO_UNMUTE" : "AUDIO_MUTE"); }
