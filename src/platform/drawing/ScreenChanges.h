#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/drawing/Fingerprint.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

class Camera;
class DrawList;
class Material;

// Finds what has changed on the screen since the frame before, so that only that is painted again. The screen is
// divided into squares, each with a fingerprint of everything that is drawn over it.
class ScreenChanges {
public:
    explicit ScreenChanges(Vector2 pixels);

    Vector2 GetSize() const { return m_size; }

    // Adds what a camera draws next. The list must still have its hidden parts: how those are cut off may change at any
    // time. `looks` tells how a material paints now.
    void Add(const Camera& camera, const DrawList& list, const std::function<Fingerprint(const Material&)>& looks);
    // A pass over all that was drawn before. It may carry a change anywhere.
    void AddPass(const Fingerprint& looks);

    // A few rectangles around all squares that aren't as they were at the last call, in pixels. They don't overlap.
    std::vector<Rect> Take();
    // Makes the next `Take` return the whole screen.
    void Forget() { m_isKnown = false; }

private:
    static constexpr int Columns = 16, Rows = 28; // about square

    struct Corner {
        Fingerprint vertex;
        float x, y; // in squares
        bool isBehindCamera;
    };

    void AddTriangle(Fingerprint looks, std::span<const uint32_t> corners);
    void AddToAll(const Fingerprint& part);
    void FindParts();
    void JoinParts();

    Vector2 m_size;
    Vector2 m_square; // the size of one square, in whole pixels
    std::array<Fingerprint, Columns * Rows> m_squares, m_before;
    bool m_isKnown = false;
    bool m_hasPass = false;
    std::vector<Corner> m_corners;
    std::vector<Rect> m_parts; // in squares
};
