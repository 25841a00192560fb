#pragma once

// Pulls a scrolled content back when it has moved beyond one of its ends.
class RubberBand {
public:
    bool IsActive() const { return m_isActive; }
    float GetVelocity() const { return m_isActive ? m_velocity : 0; }
    void Release() { m_isActive = false; } // lets go of the content, for a finger that holds it now

    // Called every frame while no finger holds the content. If the content is beyond an end, the band takes over the
    // content's velocity, and pulls the content back. Returns true while the band pulls.
    bool Step(float& position, float& velocity, float lowest, float highest);

    // Beyond its ends, a content follows the finger by only `part` of the way: converts the finger's position to the
    // content's. With 1 / `part` it converts back.
    static float Stretch(float position, float lowest, float highest, float part);

private:
    float m_velocity = 0;
    bool m_isActive = false;
};
