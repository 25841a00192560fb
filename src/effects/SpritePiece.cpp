/*
 * Cuts a convex piece out of a sprite and draws it as a fan of triangles. The bounds and the
 * drawing both subtract the outline's middle, so that the piece turns around it.
 */
#include "effects/SpritePiece.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Transform.h"

#include <algorithm>
#include <numeric>

REGISTER_COMPONENT(SpritePiece)

Vector2 SpritePiece::GetMiddle() const
{
    // Without corners, the average would divide by zero.
    if (m_outline.empty()) return {0, 0};
    // This is the average of the corners, not of the area: extra corners on one side pull it
    // there.
    return std::accumulate(m_outline.begin(), m_outline.end(), Vector2(0, 0)) / static_cast<float>(m_outline.size());
}

Bounds SpritePiece::GetLocalBounds() const
{
    Bounds bounds;
    for (const Vector2 corner : m_outline)
        bounds.Include(Vector3(corner - GetMiddle(), 0));
    return bounds;
}

void SpritePiece::Draw(DrawList& list) const
{
    const SpriteArt& art = Art();
    if (m_outline.size() < 3 || art.name.empty()) return;
    std::vector<uint32_t> triangles; // a fan around the first corner
    // Four corners give the triangles 0, 1, 2 and 0, 2, 3. This fills the outline correctly only
    // if it is convex.
    for (uint32_t corner = 2; corner < m_outline.size(); ++corner)
        triangles.insert(triangles.end(), {0, corner - 1, corner});
    const Rect& covered = art.covered; // the sprite without its empty edges
    // If 200 texels cover 100 units, this is 2: a corner 30 units from the left edge reads 60
    // texels into the sprite.
    const Vector2 texelsPerUnit = Vector2(art.texels.Width(), art.texels.Height()) / covered.Size();
    const Vector2 middle = GetMiddle();
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const uint32_t color = PackColor(VertexColor());
    const uint32_t normal = PackNormal({0, 0, -1});
    Vertex* vertex = list.AddMesh(GetSharedMaterial(), m_outline.size(), triangles);
    for (const Vector2 corner : m_outline) {
        // Corners outside the covered part move to its edge, so that they don't read texels beyond
        // the sprite's own.
        const float x = std::clamp(corner.x, covered.left, covered.right);
        const float y = std::clamp(corner.y, covered.bottom, covered.top);
        // The third coordinate tells the shader which sprite to read.
        const Vector3 uv(art.texels.left + (x - covered.left) * texelsPerUnit.x,
                         art.texels.bottom + (y - covered.bottom) * texelsPerUnit.y, art.number);
        *vertex++ = {Vector3(world * Vector4(Vector2(x, y) - middle, 0, 1)), uv, color, normal};
    }
}
