#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class TutorialTiler;

// For players who have yet to play the tutorial match: selects the start cards as their hand, and lets the guide
// welcome them on the home page.
class TutorialController : public Component {
protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void OnGameConfigReceive();
    void SelectFirstHandAndWelcome();

    Ref<TutorialTiler> m_tiler; // the guide
    Vector3 m_tilerPosition{-90, 348, 0};
    Ref<Transform> m_homePage; // the guide moves with it; null until the guide has welcomed the player
    PUBLISH(TutorialController, Component, m_tiler, m_tilerPosition)
};
