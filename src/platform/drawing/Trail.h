#pragma once

#include "platform/drawing/Sprite.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Gradient.h"

#include <vector>

// A streak behind a moving object, from its head, at the object, to its tail. If there is a sprite, it is stretched
// from the tail to the head.
//
//     {"type": "Trail", "m_lifetime": 0.4, "m_width": 18, "m_colors": [[0, "FFC34D"], [1, "FFC34D00"]]}
class Trail : public Sprite {
public:
    // Removes the trail. Call it before the object jumps, so that the jump leaves no streak.
    void Clear() { m_points.clear(); }
    // The seconds for which each point of the trail is visible, and after which it is gone once the object stops.
    float GetLifetime() const { return m_lifetime; }
    void SetLifetime(float seconds) { m_lifetime = seconds; }
    float GetWidth() const { return m_width; }
    void SetWidth(float width) { m_width = width; }
    // The colours from the head (at 0) to the tail (at 1).
    const Gradient& GetColors() const { return m_colors; }
    void SetColors(Gradient colors) { m_colors = std::move(colors); }

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

protected:
    void OnDisable() override { Clear(); }
    void OnLateUpdate() override;

private:
    struct Point {
        Vector3 position;
        double time;
    };
    // Where a point is drawn now. The end of the tail slides towards the next point while it fades.
    Vector3 PositionOf(size_t point) const;
    float AgeOf(size_t point) const; // as a fraction of the lifetime: 0 … 1

    float m_lifetime = 0.5f;
    float m_width = 10;
    Curve m_widthOverLength{{{0, 1}, {1, 0}}};      // from the head to the tail
    Gradient m_colors{{{0, {}}}, {{0, 1}, {1, 0}}}; // white, fading out towards the tail
    float m_step = 5;                               // units between the points

    std::vector<Point> m_points; // from the tail to the head
    PUBLISH(Trail, Sprite, m_lifetime, m_width, m_widthOverLength, m_colors, m_step)
};
