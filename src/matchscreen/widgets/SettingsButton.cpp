/*
 * Connects the button's click to the popup manager, which is looked up anew at each click.
 */
#include "matchscreen/widgets/SettingsButton.h"

#include "match/popups/PopupManager.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(SettingsButton)

void SettingsButton::OnStart() { m_uiItem->OnClick.Add(this, &SettingsButton::ShowSettingsPopup); }

void SettingsButton::ShowSettingsPopup() { PopupManager::Instance()->ShowSettingsPopup(); }
