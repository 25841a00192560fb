#pragma once

// Draws a scrolled content back between its ends.
class RubberBand {
public:
    bool IsActive() const { return m_isActive; }
    float GetVelocity() const { return m_isActive ? m_velocity : 0; }
    void Release() { m_isActive = false; }

    // A frame of a content that is where it flew. Beyond an end the band takes over its velocity; says whether it does.
    bool Step(float& position, float& velocity, float lowest, float highest);

    // Beyond its ends a content follows the finger by that part of the way. One divided by it leads back.
    static float Stretch(float position, float lowest, float highest, float part);

private:
    float m_velocity = 0;
    bool m_isActive = false;
};
