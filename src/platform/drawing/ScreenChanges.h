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

// Finds the parts of the screen that have changed since the last frame, so that only these are painted again. The
// screen is divided into squares. Each has a fingerprint of everything that is drawn there.
class ScreenChanges {
public:
    explicit ScreenChanges(Vector2 pixels);

    Vector2 GetSize() const { return m_size; }

    // Adds what the next camera draws. The list must still have its hidden parts: `DropHidden` may cut them differently
    // from frame to frame. `fingerprintOf` returns a fingerprint of all that says how a material paints now.
    void AddCamera(const Camera& camera, const DrawList& list,
                   const std::function<Fingerprint(const Material&)>& fingerprintOf);
    // Adds a full-screen pass, by its material's fingerprint. If anything has changed, a pass may spread it anywhere.
    void AddPass(const Fingerprint& material);

    // Ends the frame. Returns a few rectangles, in pixels, around all that has changed since the last one, without
    // overlaps.
    std::vector<Rect> FinishFrame();
    // Makes the next `FinishFrame` return the whole screen.
    void Invalidate() { m_isKnown = false; }

private:
    static constexpr int Columns = 16, Rows = 28; // about square

    struct Corner {
        Fingerprint vertex;
        float x, y; // in squares
        bool isBehindCamera;
    };

    void AddTriangle(Fingerprint fingerprint, std::span<const uint32_t> corners);
    void AddToAll(const Fingerprint& part);
    void FindParts();
    void JoinParts();

    Vector2 m_size;
    Vector2 m_square;                                                 // the size of one square, in whole pixels
    std::array<Fingerprint, Columns * Rows> m_squares, m_lastSquares; // of this frame and the last
    bool m_isKnown = false;                                           // `m_lastSquares` is what the screen shows
    bool m_hasPass = false;
    std::vector<Corner> m_corners; // the vertices of the list that is being added
    std::vector<Rect> m_parts;     // the changed parts, measured in squares
};
