#include "platform/drawing/Trail.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <glm/geometric.hpp>

#include <algorithm>

REGISTER_COMPONENT(Trail)

// Late, when the object has its place for this frame.
void Trail::OnLateUpdate()
{
    const double now = Time::Now();
    const Vector3 position = GetTransform().GetPosition();
    size_t faded = 0; // without the last one, from which the tail slides on
    while (faded + 1 < m_points.size() && m_points[faded + 1].time + m_lifetime <= now)
        ++faded;
    m_points.erase(m_points.begin(), m_points.begin() + static_cast<std::ptrdiff_t>(faded));

    const size_t count = m_points.size();
    if (count == 0) {
        m_points.push_back({position, now});
    } else if (count > 1 && glm::distance(m_points[count - 2].position, position) < m_step) {
        if (position != m_points.back().position) m_points.back() = {position, now}; // the head moves along
    } else if (position != m_points.back().position) {
        m_points.push_back({position, now});
    } else if (count == 1) {
        m_points.back().time = now;
    }
}

float Trail::AgeOf(size_t point) const
{
    const double age = Time::Now() - m_points[point].time;
    return m_lifetime > 0 ? std::clamp(static_cast<float>(age) / m_lifetime, 0.0f, 1.0f) : 1;
}

Vector3 Trail::PlaceOf(size_t point) const
{
    const Vector3 place = m_points[point].position;
    if (point > 0 || m_points.size() < 2) return place;
    const double over = Time::Now() - m_lifetime - m_points[0].time;
    const double step = m_points[1].time - m_points[0].time;
    if (over <= 0 || step <= 0) return place;
    return Lerp(place, m_points[1].position, static_cast<float>(std::min(over / step, 1.0)));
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
    const uint32_t normal = PackNormal({0, 0, -1});
    const float width = m_width / 2 * GetTransform().GetScale().x;

    struct Edge {
        Vertex lower, upper;
    };
    const auto edgeAt = [&](size_t point) {
        const Vector3 place = PlaceOf(point);
        const Vector3 before = point > 0 ? PlaceOf(point - 1) : place;
        const Vector3 after = point + 1 < m_points.size() ? m_points[point + 1].position : place;
        Vector3 side(before.y - after.y, after.x - before.x, 0);
        const float length = glm::length(side);
        const float age = AgeOf(point);
        // A young trail ends in a point, too.
        const float fromHead = 1 - static_cast<float>(point) / static_cast<float>(m_points.size() - 1);
        side = length > 0 ? side / length * (width * m_widthOverLength.At(std::max(age, fromHead))) : Vector3(0);
        const Color now = m_colors.At(age);
        const uint32_t color = PackColor({tint.r * now.r, tint.g * now.g, tint.b * now.b, tint.a * now.a});
        const float u = Lerp(art.texture.right, art.texture.left, age);
        const float source = hasArt ? art.number : Vertex::FromMaterial;
        return Edge{{place - side, {u, art.texture.bottom, source}, color, normal},
                    {place + side, {u, art.texture.top, source}, color, normal}};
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
