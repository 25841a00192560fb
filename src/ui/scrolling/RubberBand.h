#pragma once

// Pulls a scrolled content back between its ends.
class RubberBand {
public:
    bool IsActive() const { return m_isActive; }
    float GetVelocity() const { return m_isActive ? m_velocity : 0; }
    void Release() { m_isActive = false; }

    // Called every frame for a content that no finger holds. If it has flown beyond an end, the band takes over its
    // velocity and pulls it back. Returns whether it does.
    bool Step(float& position, float& velocity, float lowest, float highest);

    // Beyond its ends, a content follows the finger by only `part` of the way. With 1 / `part` it converts back.
    static float Stretch(float position, float lowest, float highest, float part);

private:
    float m_velocity = 0;
    bool m_isActive = false;
};
