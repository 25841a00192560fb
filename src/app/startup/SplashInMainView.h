#pragma once

#include "platform/objects/Component.h"

class ViewController;

// Keeps the splash in sight while the menus behind it begin, so that the scenes change unseen.
class SplashInMainView : public Component {
protected:
    void OnStart() override;

private:
    Sequence FadeOut();

    float m_splashVisibleForMinTime = 2; // seconds
    Ref<SceneObject> m_splash;
    Ref<ViewController> m_main;
    PUBLISH(SplashInMainView, Component, m_splashVisibleForMinTime, m_splash, m_main)
};
