#include "app/startup/ConnectionErrorSplash.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ConnectionErrorSplash)

namespace {

constexpr float Patience = 15; // seconds

} // namespace

void ConnectionErrorSplash::OnStart()
{
    m_clickOnButton->OnClick.Add(this, &ConnectionErrorSplash::OnTryAgain);
    GameConfigMethods::OnGameConfigReceive().Add(
        this, [this] { SceneObjectExtensions::CustomActivate(*m_noInternetAlert, false); });
    if (Device::Current().IsNetworkReachable())
        Wait();
    else
        ShowAlert();
}

// Nobody is asked for anything while the terms are being read.
void ConnectionErrorSplash::Wait()
{
    CallLater(Patience, [this] { ZelCenterTool::ZelCenter::IsOpen() ? Wait() : ShowAlert(); });
}

void ConnectionErrorSplash::ShowAlert()
{
    KestrinHost& host = *KestrinHost::Instance();
    const bool isToldOtherwise = host.QueueExecutor().Stop || !host.CanSave(); // too old, or the disk is full
    if (!GameConfigMethods::IsConfigReceived() && !isToldOtherwise)
        SceneObjectExtensions::CustomActivate(*m_noInternetAlert, true);
}

void ConnectionErrorSplash::OnTryAgain()
{
    KestrinHost::Instance()->QueueExecutor().QueueWaitReset();
    Scenes::Load("Splash");
}
