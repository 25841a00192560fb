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
        Wait();
    else
        ShowAlert();
}

// The alert doesn't come while the player reads the terms.
void ConnectionErrorSplash::Wait()
{
    CallLater(Timeout, [this] { ZelCenterTool::ZelCenter::IsOpen() ? Wait() : ShowAlert(); });
}

void ConnectionErrorSplash::ShowAlert()
{
    KestrinHost& host = *KestrinHost::Instance();
    const bool isToldOtherwise = host.QueueExecutor().Stop || !host.CanSave(); // too old, or the disk is full
    if (!SplashScreen::CanOpenMenus() && !isToldOtherwise)
        SceneObjectExtensions::CustomActivate(*m_noInternetAlert, true);
}

void ConnectionErrorSplash::HideAlert()
{
    if (SplashScreen::CanOpenMenus()) SceneObjectExtensions::CustomActivate(*m_noInternetAlert, false);
}

void ConnectionErrorSplash::OnTryAgain()
{
    KestrinHost::Instance()->QueueExecutor().QueueWaitReset();
    Scenes::Load("Splash");
}
