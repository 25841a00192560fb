#pragma once

// Pulls a scrolled content back when it has moved beyond one of its ends.
class RubberBand {
public:
    bool IsActive() const { return m_isActive; }
    float GetVelocity() const { return m_isActive ? m_velocity : 0; }
    void Release() { m_isActive = false; }

    // Called every frame while no finger holds the content. If that is beyond an end, the band takes over its velocity
    // and pulls it back. Returns true while it does.
    bool Step(float& position, float& velocity, float lowest, float highest);

    // Beyond its ends, a content follows the finger by only `part` of the way: converts the finger's position to the
    // content's. With 1 / `part` it converts back.
    static float Stretch(float position, float lowest, float highest, float part);

private:
    float m_velocity = 0;
    bool m_isActive = false;
};
