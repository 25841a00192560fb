#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/drawing/Fingerprint.h"
#include "platform/drawing/Texture.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

class Camera;
class DrawList;
class Material;

// A picture of the screen that stays from frame to frame, so that only what has changed is painted again. It lies in
// squares, each of which has the fingerprint of everything that is drawn over it.
class ScreenPicture {
public:
    ScreenPicture(int width, int height);

    Texture& GetTexture() { return m_texture; }

    // What a camera draws next, hidden things included: how those are cut to fit around others may change at any time.
    // `looks` tells how a material paints now.
    void Add(const Camera& camera, const DrawList& list, const std::function<Fingerprint(const Material&)>& looks);
    // A pass over all that was drawn before. It may carry a change anywhere.
    void AddPass(const Fingerprint& looks);

    // A few rectangles around all squares that aren't as they were at the last call, in pixels. They don't overlap.
    std::vector<Rect> TakeChanges();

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

    Texture m_texture;
    Vector2 m_square; // its size in pixels, which are never cut
    std::array<Fingerprint, Columns * Rows> m_squares, m_before;
    bool m_isPainted = false;
    bool m_hasPass = false;
    std::vector<Corner> m_corners;
    std::vector<Rect> m_parts; // in squares
};
