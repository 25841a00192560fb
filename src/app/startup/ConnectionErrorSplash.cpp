#include "app/startup/ConnectionErrorSplash.h"

#include "platform/device/Device.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ConnectionErrorSplash)

void ConnectionErrorSplash::OnStart()
{
    m_clickOnButton->OnClick.Add(this, &ConnectionErrorSplash::OnTryAgain);
    if (!Device::Current().IsNetworkReachable()) SceneObjectExtensions::CustomActivate(*m_noInternetAlert, true);
}

void ConnectionErrorSplash::OnTryAgain() { Scenes::Load("Splash"); }
