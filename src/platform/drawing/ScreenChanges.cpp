/*
 * Compares two frames by the fingerprints of their squares and turns the differences into a few
 * rectangles to paint. During a frame, `AddCamera` and `AddPass` mix what is drawn into
 * `m_squares`. `FinishFrame` then compares these with `m_lastSquares`, joins the changed squares
 * into parts, and keeps the new fingerprints for the next comparison. What can't be placed on the
 * screen goes into all squares, which may paint too much but misses no change.
 */
#include "platform/drawing/ScreenChanges.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

Rect RectAround(const Rect& a, const Rect& b)
{
    return {std::min(a.left, b.left), std::min(a.bottom, b.bottom), std::max(a.right, b.right), std::max(a.top, b.top)};
}

constexpr float PartCost = 10; // the time that a part takes besides its squares, measured in squares

} // namespace

// Rounded up, so that the squares cover the whole screen: 750 pixels in 16 columns give squares 47
// wide, 752 in all. `FinishFrame` cuts off the excess.
ScreenChanges::ScreenChanges(Vector2 pixels)
    : m_size(pixels), m_square(std::ceil(pixels.x / Columns), std::ceil(pixels.y / Rows))
{
}

void ScreenChanges::AddCamera(const Camera& camera, const DrawList& list,
                              const std::function<Fingerprint(const Material&)>& fingerprintOf)
{
    const Matrix4 viewProjection = camera.GetProjectionMatrix() * camera.GetViewMatrix();
    Fingerprint view;
    view.Add(viewProjection);
    view.Add(camera.GetClear());
    view.Add(camera.GetBackground());
    AddToAll(view);

    // Clip coordinates run from -1 to 1, so adding 1 and multiplying by this gives squares from
    // the left and bottom edges. With 750 pixels and squares of 47, the right edge is at about
    // 15.96.
    const Vector2 half = m_size / m_square / 2.0f; // of the screen, in squares
    m_corners.clear();
    // One corner for each vertex, in the same order, so that the list's indices also fit
    // `m_corners`.
    for (const Vertex& vertex : list.Vertices()) {
        const Vector4 clip = viewProjection * Vector4(vertex.position, 1);
        m_corners.push_back(
            {/*vertex=*/{}, (clip.x / clip.w + 1) * half.x, (clip.y / clip.w + 1) * half.y, clip.w <= 0});
        m_corners.back().vertex.Add(vertex);
    }
    for (const DrawList::Call& call : list.Calls()) {
        if (call.kind == DrawList::Call::ClearMasks) continue;
        Fingerprint fingerprint = fingerprintOf(*call.material);
        fingerprint.Add(call.kind);
        fingerprint.Add(call.maskDepth);
        const std::span<const uint32_t> indices = list.Indices().subspan(call.firstIndex, call.indexCount);
        const Shader* shader = call.material->GetShader();
        // The shader decides where these vertices end up, so their positions here don't tell which
        // squares they cover.
        if (shader && shader->MovesVertices()) {
            for (const uint32_t index : indices)
                fingerprint.Add(m_corners[index].vertex);
            AddToAll(fingerprint);
            continue;
        }
        for (size_t i = 0; i < indices.size(); i += 3)
            AddTriangle(fingerprint, indices.subspan(i, 3));
    }
}

// The fingerprint is that of the whole call, taken by value so that each triangle adds its corners
// to a fresh copy.
void ScreenChanges::AddTriangle(Fingerprint fingerprint, std::span<const uint32_t> corners)
{
    const Corner &a = m_corners[corners[0]], &b = m_corners[corners[1]], &c = m_corners[corners[2]];
    for (const Corner* corner : {&a, &b, &c})
        fingerprint.Add(corner->vertex);
    if (a.isBehindCamera || b.isBehindCamera || c.isBehindCamera) return AddToAll(fingerprint);

    // Clamped before the conversion, because a float too large for an int has no defined result. A
    // triangle wholly to the right gets left 16 and right 15, one wholly to the left gets 0 and
    // -1, so the loops below skip both.
    const auto squareAt = [](float position, int count) { // -1 or `count` if the position is outside the screen
        return static_cast<int>(std::clamp(std::floor(position), -1.0f, static_cast<float>(count)));
    };
    const int left = std::max(squareAt(std::min({a.x, b.x, c.x}), Columns), 0);
    const int right = std::min(squareAt(std::max({a.x, b.x, c.x}), Columns), Columns - 1);
    const int bottom = std::max(squareAt(std::min({a.y, b.y, c.y}), Rows), 0);
    const int top = std::min(squareAt(std::max({a.y, b.y, c.y}), Rows), Rows - 1);
    // Covers the box around the triangle, so squares that it doesn't touch may count as changed
    // too.
    for (int row = bottom; row <= top; ++row)
        for (int column = left; column <= right; ++column)
            m_squares[static_cast<size_t>(row * Columns + column)].Add(fingerprint);
}

void ScreenChanges::AddPass(const Fingerprint& material)
{
    m_hasPass = true;
    AddToAll(material);
}

void ScreenChanges::AddToAll(const Fingerprint& part)
{
    for (Fingerprint& square : m_squares)
        square.Add(part);
}

std::vector<Rect> ScreenChanges::FinishFrame()
{
    // The parts must be found before the fingerprints move to `m_lastSquares` below.
    m_parts.clear();
    const bool knewScreen = std::exchange(m_knowsScreen, true);
    FindParts();
    float cost = 0;
    for (const Rect& part : m_parts)
        cost += part.Width() * part.Height() + PartCost;
    // 0.7 of 448 squares is 313.6. A part of 4 by 3 squares costs 22.
    constexpr float MaxCost = 0.7f * Columns * Rows; // beyond this, painting the whole screen is as fast
    // A full-screen pass, such as a blur, may spread any change over the whole screen.
    if (!knewScreen || cost > MaxCost || (m_hasPass && cost > 0)) m_parts.assign(1, {0, 0, Columns, Rows});
    // The next frame starts with empty fingerprints.
    m_lastSquares = std::exchange(m_squares, {});
    m_hasPass = false;

    std::vector<Rect> parts;
    for (const Rect& part : m_parts) {
        const Rect shown{part.left * m_square.x, part.bottom * m_square.y, std::min(part.right * m_square.x, m_size.x),
                         std::min(part.top * m_square.y, m_size.y)};
        // The last squares of a small screen may lie wholly beyond its edge.
        if (shown.left < shown.right && shown.bottom < shown.top) parts.push_back(shown);
    }
    return parts;
}

// Finds rectangles of changed squares: runs within a row, joined with an equal run in the row below.
void ScreenChanges::FindParts()
{
    const auto hasChanged = [this](int column, int row) {
        const auto square = static_cast<size_t>(row * Columns + column);
        return m_squares[square] != m_lastSquares[square];
    };
    // Goes from the bottom row up, so that a part that can grow ends exactly where the current row
    // begins. If columns 3 to 5 changed in rows 2 and 3, the part {3, 2, 6, 3} grows to {3, 2, 6,
    // 4}.
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column) {
            const int start = column;
            // Stops at an unchanged square or the row's end, so the outer loop's own step skips
            // nothing that has changed.
            while (column < Columns && hasChanged(column, row))
                ++column;
            if (column == start) continue;
            const auto left = static_cast<float>(start), right = static_cast<float>(column);
            const auto bottom = static_cast<float>(row);
            const auto below = std::ranges::find_if(m_parts, [&](const Rect& part) {
                return part.left == left && part.right == right && part.top == bottom;
            });
            if (below == m_parts.end())
                m_parts.push_back({left, bottom, right, bottom + 1});
            else
                ++below->top;
        }
    JoinParts();
}

// Joins parts that overlap, and those that are faster to paint as one.
void ScreenChanges::JoinParts()
{
    const auto size = [](const Rect& part) { return part.Width() * part.Height(); };
    for (size_t i = 0; i < m_parts.size(); ++i)
        for (size_t k = i + 1; k < m_parts.size(); ++k) {
            const Rect &a = m_parts[i], &b = m_parts[k], both = RectAround(a, b);
            // Two single squares in a row, at columns 0 and 11, are joined: 12 squares are no more
            // than 1 + 1 + 10. At columns 0 and 12 they stay apart.
            if (!a.Overlaps(b) && size(both) > size(a) + size(b) + PartCost) continue;
            m_parts[i] = both;
            m_parts.erase(m_parts.begin() + static_cast<ptrdiff_t>(k));
            // Starts over with the first pair, as `k` is raised next. This ends, because each join
            // leaves one part fewer, and the last round has found no overlap in any pair.
            i = k = 0; // the joined part may overlap earlier ones
        }
}
