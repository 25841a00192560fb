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

    // Adds what the next camera draws. Call it before `DrawList::DropHidden`, whose cuts may vary from frame to frame.
    // `fingerprintOf` must cover all values that a material paints with.
    void AddCamera(const Camera& camera, const DrawList& list,
                   const std::function<Fingerprint(const Material&)>& fingerprintOf);
    // Adds a full-screen pass, given by its material's fingerprint. A pass may spread any change over the whole screen,
    // as a blur does.
    void AddPass(const Fingerprint& material);

    // Ends the frame. Returns a few rectangles, in pixels, around all that has changed since the last one, without
    // overlaps.
    std::vector<Rect> FinishFrame();
    // Makes the next `FinishFrame` return the whole screen.
    void Invalidate() { m_knowsScreen = false; }

private:
    static constexpr int Columns = 16, Rows = 28; // about square

    struct Corner {
        Fingerprint vertex;
        float x, y; // in squares
        bool isBehindCamera;
    };

    void AddTriangle(Fingerprint fingerprint, std::span<const uint32_t> corners);
    void AddToAll(const Fingerprint& part); // to the fingerprints of all squares
    void FindParts();
    void JoinParts();

    Vector2 m_size;
    Vector2 m_square;                                                 // the size of one square, in whole pixels
    std::array<Fingerprint, Columns * Rows> m_squares, m_lastSquares; // of this frame and the last
    bool m_knowsScreen = false;                                       // `m_lastSquares` is what the screen shows
    bool m_hasPass = false;                                           // in this frame
    std::vector<Corner> m_corners;                                    // the vertices of the list that is being added
    std::vector<Rect> m_parts;                                        // the changed parts, measured in squares
};
