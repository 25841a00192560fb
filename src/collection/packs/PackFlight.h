#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class BoosterPack;
class SceneObject;
class Sprite;

// Brings the pack of another screen into the popup, and back. On its way it belongs to nobody, since the mask of the
// list that it comes from would cut it off. The light behind it is the second child of what flies.
class PackFlight : public Component {
public:
    // One that is still away from its place returns there first.
    void SetPack(SceneObject& pack, bool activatesAtHome);
    BoosterPack* GetPack() const;

    Tween FlyIn();
    void FlyBack();
    // At once, and it grows there.
    void ReturnOpened();

private:
    void Leave();
    void PutBack();
    Sprite* GetLight() const;

    Ref<Transform> m_cardPosition; // where it stands in the popup
    float m_animationSpeed = 0.3f; // seconds
    float m_scaleFactorRandomCard = 1;

    Ref<SceneObject> m_objectToAnimate;
    bool m_activatesAtHome = true;
    bool m_isAway = false;
    Ref<SceneObject> m_home;
    size_t m_originalPlace = 0; // among its siblings
    Vector3 m_originalPosOfImage{0, 0, 0};
    Vector3 m_originalScaleOfImage{1, 1, 1};
    float m_originalAlpha = 1; // of its light
    PUBLISH(PackFlight, Component, m_cardPosition, m_animationSpeed, m_scaleFactorRandomCard)
};
