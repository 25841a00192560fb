/*
 * Keeps the list of enabled masks and turns a mask into one textured quad. `Shows` and `Draw` both
 * start from `GetRect`, in the object's own space, so the point test and the drawn quad cover the
 * same rectangle.
 */
#include "platform/drawing/Mask.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>

REGISTER_COMPONENT(Mask)

namespace {

const WorldValue<std::vector<Mask*>> s_active;

} // namespace

const std::vector<Mask*>& Mask::Active() { return *s_active; }
void Mask::OnEnable() { s_active->push_back(this); }
void Mask::OnDisable() { std::erase(*s_active, this); }

const SceneObject& Mask::GetTarget() const { return m_target ? *m_target : GetObject(); }

Rect Mask::GetRect() const { return m_sprite ? m_sprite->covered : AnchoredRect(m_dimensions, m_anchor); }
bool Mask::Shows(Vector3 point) const
{
    // Taking the point into the object's space lets a turned or scaled mask be tested as an
    // upright rectangle. Its z is dropped.
    return GetRect().Contains(Vector2(GetTransform().InverseTransformPoint(point)));
}

void Mask::Draw(DrawList& list) const
{
    static const Material material("mask");
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Rect area = GetRect();
    const SpriteArt* art = m_sprite ? m_sprite.get() : SpriteArt::Find("white"); // white: all of the rectangle
    const Rect texels = art ? art->texels : Rect();
    const float number = art ? art->number : 0;
    Vertex* vertex = list.AddQuads(material, 1);
    // Writes one vertex and steps on, so the four calls below must stay four: they fill the one
    // quad, clockwise from the lower left.
    const auto put = [&](float x, float y, float u, float v) {
        constexpr uint32_t Opaque = ~0u;
        *vertex++ = {Vector3(world * Vector4(x, y, 0, 1)), {u, v, number}, Opaque, /*normal=*/0};
    };
    put(area.left, area.bottom, texels.left, texels.bottom);
    put(area.left, area.top, texels.left, texels.top);
    put(area.right, area.top, texels.right, texels.top);
    put(area.right, area.bottom, texels.right, texels.bottom);
}
