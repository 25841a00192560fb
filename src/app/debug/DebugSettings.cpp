/*
 * At start, deactivates its own object in production; otherwise lets a click on the button push
 * the debug view.
 */
#include "app/debug/DebugSettings.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(DebugSettings)

void DebugSettings::OnStart()
{
    if (KestrinHost::Instance()->IsProduction()) return GetObject().SetActive(false);
    m_button->OnClick.Add(this, [this] { NavigationManager::Instance()->Push(*m_debugView); });
}
