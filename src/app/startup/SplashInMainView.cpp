#include "app/startup/SplashInMainView.h"

#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/navigation/ViewController.h"

#include <utility>

REGISTER_COMPONENT(SplashInMainView)

void SplashInMainView::OnStart()
{
    KestrinHost* host = KestrinHost::Instance();
    if (!host || !std::exchange(host->m_startedFromSplash, false)) {
        m_splash->SetActive(false); // the player comes from a match
        return;
    }
    m_splash->GetTransform().SetPosition({0, 0, GetTransform().GetPosition().z});
    m_splash->SetActive(true);
    NavigationManager::LeaveBackKeyTo(*m_splash); // it would close the game: nothing else is open yet
    StartSequence(FadeOut());
}

Sequence SplashInMainView::FadeOut()
{
    co_await Seconds(m_splashVisibleForMinTime);
    // If the menus have begun on another page, this one would be active out of sight, and later show what is over.
    if (NavigationManager::Instance()->HasViewControllerInStack(*m_main)) m_main->GetObject().SetActive(true);
    if (auto* shade = m_splash->GetComponent<ClickableItem>())
        shade->SetEnabled(false); // a quick player can touch the menus already
    SceneObjectExtensions::CustomActivate(*m_splash, false);
}
