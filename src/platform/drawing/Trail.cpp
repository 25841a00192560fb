#include "platform/drawing/Trail.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <glm/geometric.hpp>

#include <algorithm>

REGISTER_COMPONENT(Trail)

// Runs late in the frame, when the object has its final position.
void Trail::OnLateUpdate()
{
    const double now = Time::Now();
    const Vector3 position = GetTransform().GetPosition();
    // The points run from the tail to the head. Removes the invisible ones except the last, from which the tail slides
    // to the next point.
    size_t faded = 0;
    while (faded + 1 < m_points.size() && m_points[faded + 1].time + m_lifetime <= now)
        ++faded;
    m_points.erase(m_points.begin(), m_points.begin() + static_cast<std::ptrdiff_t>(faded));

    const size_t count = m_points.size();
    if (count == 0) {
        m_points.push_back({position, now});
    } else if (count > 1 && glm::distance(m_points[count - 2].position, position) < m_step) {
        // The last point follows the object until it is a step away from the point before.
        if (position != m_points.back().position) m_points.back() = {position, now};
    } else if (position != m_points.back().position) {
        m_points.push_back({position, now});
    } else if (count == 1) {
        m_points.back().time = now; // the object rests: the trail begins when it moves
    }
}

float Trail::AgeOf(size_t point) const
{
    const double age = Time::Now() - m_points[point].time;
    return m_lifetime > 0 ? std::clamp(static_cast<float>(age) / m_lifetime, 0.0f, 1.0f) : 1;
}

Vector3 Trail::PositionOf(size_t point) const
{
    const Vector3 position = m_points[point].position;
    if (point > 0 || m_points.size() < 2) return position;
    const double sinceFaded = Time::Now() - m_lifetime - m_points[0].time;
    const double toNextPoint = m_points[1].time - m_points[0].time;
    if (sinceFaded <= 0 || toNextPoint <= 0) return position;
    return Lerp(position, m_points[1].position, static_cast<float>(std::min(sinceFaded / toNextPoint, 1.0)));
}

Bounds Trail::GetLocalBounds() const
{
    Bounds bounds;
    for (const Point& point : m_points)
        bounds.Include(GetTransform().InverseTransformPoint(point.position));
    return bounds;
}

void Trail::Draw(DrawList& list) const
{
    if (m_points.size() < 2) return;
    const SpriteArt& art = Art();
    const bool hasArt = !GetSprite().empty();
    const Color tint = VertexColor();
    const uint32_t normal = PackNormal({0, 0, -1}); // towards the viewer
    const float halfWidth = m_width / 2 * GetTransform().GetScale().x;

    struct Edge {
        Vertex lower, upper;
    };
    const auto edgeAt = [&](size_t point) {
        const Vector3 position = PositionOf(point);
        const Vector3 before = point > 0 ? PositionOf(point - 1) : position;
        const Vector3 after = point + 1 < m_points.size() ? m_points[point + 1].position : position;
        Vector3 side(before.y - after.y, after.x - before.x, 0);
        const float length = glm::length(side);
        const float age = AgeOf(point);
        // The tail narrows even while the trail is still shorter than its lifetime allows.
        const float fromHead = 1 - static_cast<float>(point) / static_cast<float>(m_points.size() - 1);
        side = length > 0 ? side / length * (halfWidth * m_widthOverLength.At(std::max(age, fromHead))) : Vector3(0);
        const Color now = m_colors.At(age);
        const uint32_t color = PackColor({tint.r * now.r, tint.g * now.g, tint.b * now.b, tint.a * now.a});
        const float u = Lerp(art.texels.right, art.texels.left, age);
        const float source = hasArt ? art.number : Vertex::FromMaterial;
        return Edge{{position - side, {u, art.texels.bottom, source}, color, normal},
                    {position + side, {u, art.texels.top, source}, color, normal}};
    };

    Vertex* vertex = list.AddQuads(GetSharedMaterial(), m_points.size() - 1);
    Edge from = edgeAt(0);
    for (size_t i = 1; i < m_points.size(); ++i) {
        const Edge to = edgeAt(i);
        *vertex++ = from.lower;
        *vertex++ = from.upper;
        *vertex++ = to.upper;
        *vertex++ = to.lower;
        from = to;
    }
}
