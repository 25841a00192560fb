#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class ViewController;

// Plays match after match by itself: clicks its button while it is shown. Each button on the way from the menus through
// a match and back has one.
class CreateGameAsAi : public Component {
protected:
    void OnUpdate() override;

private:
    Ref<ClickableItem> m_playButton;
    Ref<ViewController> m_preGameView; // while it is open, there is nothing to begin
    float m_sinceClick = 0;
    PUBLISH(CreateGameAsAi, Component, m_playButton, m_preGameView)
};
