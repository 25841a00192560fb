#pragma once

#include "platform/objects/Component.h"

class ClickableItem;

// Shows an alert if there is no network or the backend doesn't answer, with a button to try again.
class ConnectionErrorSplash : public Component {
public:
    void OnTryAgain();

protected:
    void OnStart() override;

private:
    void ShowAlertAfterTimeout();
    void ShowAlert();
    void HideAlert();

    Ref<SceneObject> m_noInternetAlert;
    Ref<ClickableItem> m_clickOnButton; // tries again
    PUBLISH(ConnectionErrorSplash, Component, m_noInternetAlert, m_clickOnButton)
};
