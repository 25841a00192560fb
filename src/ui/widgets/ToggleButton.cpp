/*
 * Keeps one flag and shows the object that matches it. A click flips the flag before it tells the
 * listeners, so they already read the new state.
 */
#include "ui/widgets/ToggleButton.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ToggleButton)

void ToggleButton::OnStart()
{
    m_uiItem->OnClick.Add(this, &ToggleButton::Click);
    SetOn(m_isOn);
}

void ToggleButton::SetOn(bool on)
{
    m_isOn = on;
    m_on->SetActive(on);
    m_off->SetActive(!on);
}

void ToggleButton::Click()
{
    SetOn(!m_isOn);
    OnToggle(*this);
}
