#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class ViewController;

// Clicks a button again and again while autoplay is on. Every button on the way from the menus into a match and back
// has such a component, so that the game plays match after match.
class CreateGameAsAi : public Component {
protected:
    void OnUpdate() override;

private:
    Ref<ClickableItem> m_playButton;   // any button that leads on, not only "Play"
    Ref<ViewController> m_preGameView; // no clicks while this view is open: the match is about to begin
    float m_sinceClick = 0;            // seconds
    PUBLISH(CreateGameAsAi, Component, m_playButton, m_preGameView)
};
