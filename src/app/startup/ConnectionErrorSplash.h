#pragma once

#include "platform/objects/Component.h"

class ClickableItem;

// Tells a player whose device has no network, or whose backend doesn't answer, and offers to try again at once.
class ConnectionErrorSplash : public Component {
public:
    void OnTryAgain();

protected:
    void OnStart() override;

private:
    void Wait();
    void ShowAlert();
    void HideAlert();

    Ref<SceneObject> m_noInternetAlert;
    Ref<ClickableItem> m_clickOnButton;
    PUBLISH(ConnectionErrorSplash, Component, m_noInternetAlert, m_clickOnButton)
};
