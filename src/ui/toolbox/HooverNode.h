#pragma once

#include "platform/objects/Component.h"

// Keeps an object floating around the origin of its parent.
class HooverNode : public Component {
public:
    void PlayHooverEffect();  // moves once, along x and y
    void PlayHooverEffectX(); // this and the next two never end
    void PlayHooverEffectY();
    void PlayHooverRotateEffect();

protected:
    void OnStart() override;

private:
    float RandomOffset() const;
    float DurationTo(float from, float to) const;

    Ref<Transform> m_hooverNode;
    float m_hooverScale = 10; // the largest distance on each axis
    float m_timeScale = 1;    // 2 takes twice as long
    bool m_rotateY = false;   // rotates about x and y, not only about z
    bool m_hooverActive = false;
    PUBLISH(HooverNode, Component, m_hooverNode, m_hooverScale, m_timeScale, m_rotateY)
};
