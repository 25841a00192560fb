#pragma once

#include "platform/objects/Component.h"

// Keeps an object floating about its place.
class HooverNode : public Component {
public:
    void PlayHooverEffect(); // once, in both directions
    void PlayHooverEffectX();
    void PlayHooverEffectY();
    void PlayHooverRotateEffect();

protected:
    void OnStart() override;

private:
    float PickPlace() const;
    float DurationTo(float from, float to) const;

    Ref<Transform> m_hooverNode;
    float m_hooverScale = 10; // how far it goes
    float m_timeScale = 1;    // 2 takes twice as long
    bool m_rotateY = false;   // tilts about x and y too
    bool m_hooverActive = false;
    PUBLISH(HooverNode, Component, m_hooverNode, m_hooverScale, m_timeScale, m_rotateY)
};
