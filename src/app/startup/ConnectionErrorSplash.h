#pragma once

#include "platform/objects/Component.h"

class ClickableItem;

// Offers to begin anew to a player whose device has no network.
class ConnectionErrorSplash : public Component {
public:
    void OnTryAgain();

protected:
    void OnStart() override;

private:
    Ref<SceneObject> m_noInternetAlert;
    Ref<ClickableItem> m_clickOnButton;
    PUBLISH(ConnectionErrorSplash, Component, m_noInternetAlert, m_clickOnButton)
};
