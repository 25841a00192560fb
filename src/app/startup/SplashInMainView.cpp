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
    NavigationManager::LeaveBackKeyTo(*m_splash); // the splash ignores the key, which would close the game
    StartSequence(FadeOut());
}

Sequence SplashInMainView::FadeOut()
{
    co_await Seconds(m_splashVisibleForMinTime);
    // `m_main` is the home page. It stays inactive if the menus have opened on another page: otherwise it would run
    // unseen, and show outdated data later.
    if (NavigationManager::Instance()->HasViewControllerInStack(*m_main)) m_main->GetObject().SetActive(true);
    if (auto* tapBlocker = m_splash->GetComponent<ClickableItem>())
        tapBlocker->SetEnabled(false); // taps reach the menus while the splash fades out
    SceneObjectExtensions::CustomActivate(*m_splash, false);
}
