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
    NavigationManager::LeaveBackKeyTo(*m_splash); // ignores the back key, which would close the game
    StartSequence(FadeOut());
}

Sequence SplashInMainView::FadeOut()
{
    co_await Seconds(m_splashVisibleForMinTime);
    // If the menus opened on another page, the home page stays inactive: it would run unseen, and be outdated later.
    if (NavigationManager::Instance()->HasViewControllerInStack(*m_main)) m_main->GetObject().SetActive(true);
    if (auto* shade = m_splash->GetComponent<ClickableItem>())
        shade->SetEnabled(false); // taps reach the menus while the splash fades out
    SceneObjectExtensions::CustomActivate(*m_splash, false);
}
