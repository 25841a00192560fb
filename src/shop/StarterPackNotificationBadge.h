#pragma once

#include "platform/objects/Component.h"
#include "services/commerce/CommerceMethods.h"

class ClipPlayer;
class TextMesh;

// The badge on the shop's tab that says how long the starter pack is still on sale. It disappears when the player opens
// the shop.
class StarterPackNotificationBadge : public Component {
public:
    void DeactivateView(); // hides the badge until the menus open anew

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void SetupWhenReady();
    Sequence Setup();

    Ref<TextMesh> m_countdownText;
    Ref<ClipPlayer> m_showFirstTimeAnimation;
    Ref<SceneObject> m_effectIndicatorTemplate; // for `m_glowEffect`
    Ref<SceneObject> m_notificationContent;     // the badge itself
    Ref<Transform> m_positionOfEffectShopTab;   // where `m_glowEffect` lies

    float m_updateTimer = 0; // seconds until the countdown changes
    CommerceMethods::Product m_product;
    Ref<SceneObject> m_glowEffect;
    bool m_initialized = false;
    PUBLISH(StarterPackNotificationBadge, Component, m_countdownText, m_showFirstTimeAnimation,
            m_effectIndicatorTemplate, m_notificationContent, m_positionOfEffectShopTab)
};
