#include "app/debug/CreateGameAsAi.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinUtils.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/ViewController.h"

REGISTER_COMPONENT(CreateGameAsAi)

void CreateGameAsAi::OnUpdate()
{
    if (!KestrinUtils::IsAutoPlayOn()) return SetEnabled(false);
    if (!UserMethods::LoggedIn() || (m_preGameView && m_preGameView->GetObject().IsActive())) return;
    m_playButton->OnDown();
    m_playButton->OnClick();
}
