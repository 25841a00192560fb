#pragma once

#include "platform/objects/Component.h"

class ViewController;

// Covers the menus with the splash screen while they start, so that players don't see how the scene changes.
class SplashInMainView : public Component {
protected:
    void OnStart() override;

private:
    Sequence FadeOut();

    float m_splashVisibleForMinTime = 2; // seconds
    Ref<SceneObject> m_splash;
    Ref<ViewController> m_main; // the home page
    PUBLISH(SplashInMainView, Component, m_splashVisibleForMinTime, m_splash, m_main)
};
