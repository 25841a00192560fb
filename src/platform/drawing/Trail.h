#pragma once

#include "platform/drawing/Sprite.h"
#include "platform/motion/Curve.h"
#include "platform/motion/Gradient.h"

#include <vector>

// A streak behind an object that moves. With a sprite, its picture is stretched from the tail to the head.
//
//     {"type": "Trail", "m_lifetime": 0.4, "m_width": 18, "m_colors": [[0, "FFC34D"], [1, "FFC34D00"]]}
class Trail : public Sprite {
public:
    // Call it before the object jumps, so that it leaves no streak.
    void Clear() { m_points.clear(); }
    // How long each point of the trail is visible. Once the object stops, its trail is gone after that time.
    float GetLifetime() const { return m_lifetime; }
    void SetLifetime(float seconds) { m_lifetime = seconds; }
    float GetWidth() const { return m_width; }
    void SetWidth(float width) { m_width = width; }
    // From the head (0) to the tail (1).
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
    // As it shows now: the last point slides to the next one while it fades.
    Vector3 PlaceOf(size_t point) const;
    float AgeOf(size_t point) const; // 0 … 1

    float m_lifetime = 0.5f;
    float m_width = 10;
    Curve m_widthOverLength{{{0, 1}, {1, 0}}}; // from the head to the tail
    Gradient m_colors{{{0, {}}}, {{0, 1}, {1, 0}}};
    float m_step = 5; // units between its points

    std::vector<Point> m_points; // the tail first, the object last; keeps its memory
    PUBLISH(Trail, Sprite, m_lifetime, m_width, m_widthOverLength, m_colors, m_step)
};
