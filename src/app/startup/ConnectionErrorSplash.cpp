#include "app/startup/ConnectionErrorSplash.h"

#include "app/startup/SplashScreen.h"
#include "connector/QueueExecutor.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ConnectionErrorSplash)

namespace {

constexpr float Timeout = 15; // seconds

} // namespace

void ConnectionErrorSplash::OnStart()
{
    m_clickOnButton->OnClick.Add(this, &ConnectionErrorSplash::OnTryAgain);
    GameConfigMethods::OnGameConfigReceive().Add(this, &ConnectionErrorSplash::HideAlert);
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { HideAlert(); });
    if (Device::Current().IsNetworkReachable())
        ShowAlertAfterTimeout();
    else
        ShowAlert();
}

// While the player reads the terms of service, the alert is put off.
void ConnectionErrorSplash::ShowAlertAfterTimeout()
{
    CallLater(Timeout, [this] { ZelCenterTool::ZelCenter::IsOpen() ? ShowAlertAfterTimeout() : ShowAlert(); });
}

void ConnectionErrorSplash::ShowAlert()
{
    KestrinHost& host = *KestrinHost::Instance();
    const bool isTooOld = host.QueueExecutor().Stop; // a later version is needed, as another notice says
    const bool hasOtherNotice = isTooOld || !host.CanSave();
    if (!SplashScreen::CanOpenMenus() && !hasOtherNotice)
        SceneObjectExtensions::CustomActivate(*m_noInternetAlert, true);
}

// Called for both the configuration and the login. The alert stays until both are there.
void ConnectionErrorSplash::HideAlert()
{
    if (SplashScreen::CanOpenMenus()) SceneObjectExtensions::CustomActivate(*m_noInternetAlert, false);
}

void ConnectionErrorSplash::OnTryAgain()
{
    KestrinHost::Instance()->QueueExecutor().QueueWaitReset(); // sends the next request without a pause
    Scenes::Load("Splash");
}
