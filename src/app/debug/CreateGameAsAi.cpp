#include "app/debug/CreateGameAsAi.h"

#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinUtils.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/ViewController.h"

REGISTER_COMPONENT(CreateGameAsAi)

void CreateGameAsAi::OnUpdate()
{
    if (!KestrinUtils::IsAutoPlayOn()) return SetEnabled(false);
    m_sinceClick += Time::Delta();
    if (m_sinceClick < 1) return; // a second: lets the last click take effect first
    if (!UserMethods::LoggedIn() || (m_preGameView && m_preGameView->GetObject().IsActive())) return;
    m_sinceClick = 0;
    m_playButton->OnDown(); // as a finger does before each click
    m_playButton->OnClick();
}
