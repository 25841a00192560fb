#pragma once

#include "platform/objects/Component.h"

#include <string>

class ClickableItem;
class SceneObject;

// The button that sends the player's personal link to a friend.
class InviteFriend : public Component {
protected:
    void OnStart() override;

private:
    void OnClick();
    void OpenShareDialog(const std::string& link);

    Ref<ClickableItem> m_shareClicked; // the button
    Ref<SceneObject> m_spinner;        // shown while the link is requested
    bool m_isWaiting = false;          // the link is being requested
    PUBLISH(InviteFriend, Component, m_shareClicked, m_spinner)
};
