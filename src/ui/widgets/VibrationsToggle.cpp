/*
 * Stores the state of a switch as an integer preference, which is read at start, and written and
 * saved at each click.
 */
#include "ui/widgets/VibrationsToggle.h"

#include "platform/files/Preferences.h"
#include "ui/widgets/ToggleButton.h"

REGISTER_COMPONENT(VibrationsToggle)

namespace {

constexpr std::string_view Key = "vibrationsOnKey";

} // namespace

// On until the player has chosen.
bool VibrationsToggle::IsVibrationsTurnedOn() { return Preferences::Current().Get(Key, int64_t{1}) != 0; }

void VibrationsToggle::OnStart()
{
    m_vibrateToggle->OnToggle.Add(this, &VibrationsToggle::Toggle);
    // `SetOn` doesn't raise `OnToggle`, so showing the stored choice doesn't save it again. If the
    // button starts later, it only reapplies this state.
    m_vibrateToggle->SetOn(IsVibrationsTurnedOn());
}

void VibrationsToggle::Toggle(ToggleButton& toggle)
{
    Preferences::Current().Set(Key, int64_t{toggle.IsOn()});
    Preferences::Current().Save();
}
