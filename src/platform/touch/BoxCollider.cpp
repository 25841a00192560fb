#include "platform/touch/BoxCollider.h"

#include "platform/drawing/Camera.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"
#include "platform/touch/Colliders.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <cmath>
#include <limits>

REGISTER_COMPONENT(BoxCollider)

namespace {

const WorldValue<std::vector<BoxCollider*>> s_enabled;

// Returns how many objects are above this object in the tree.
size_t DepthInTree(const SceneObject* object)
{
    size_t depth = 0;
    while ((object = object->GetParent()))
        ++depth;
    return depth;
}

} // namespace

const std::vector<BoxCollider*>& EnabledColliders() { return *s_enabled; }

bool IsNearer(const ColliderHit& hit, const ColliderHit& than)
{
    constexpr float Tolerance = 0.001f; // within which two hits are equally near
    if (std::abs(hit.distance - than.distance) > Tolerance) return hit.distance < than.distance;
    return IsLaterInTree(hit.collider->GetObject(), than.collider->GetObject());
}

// Goes up from both objects to the same depth, then to two siblings, and compares these.
bool IsLaterInTree(const SceneObject& object, const SceneObject& than)
{
    const SceneObject* a = &object;
    const SceneObject* b = &than;
    const size_t depthA = DepthInTree(a);
    const size_t depthB = DepthInTree(b);
    for (size_t i = depthB; i < depthA; ++i)
        a = a->GetParent();
    for (size_t i = depthA; i < depthB; ++i)
        b = b->GetParent();
    if (a == b) return depthA > depthB; // one object is above the other: the lower one comes later
    while (a->GetParent() != b->GetParent()) {
        a = a->GetParent();
        b = b->GetParent();
    }
    return a->GetSiblingIndex() > b->GetSiblingIndex();
}

void BoxCollider::OnEnable() { s_enabled->push_back(this); }
void BoxCollider::OnDisable() { std::erase(*s_enabled, this); }

Bounds BoxCollider::GetBounds() const { return GetLocalBounds().Moved(GetTransform().GetWorldMatrix()); }

std::optional<ColliderHit> BoxCollider::Hit(const Ray& ray) const
{
    // First compares the ray with a sphere around the box: that is quick, and most boxes are far from the ray.
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Vector3 middle = Vector3(world * Vector4(m_center, 1));
    const float scale =
        std::max({glm::length(Vector3(world[0])), glm::length(Vector3(world[1])), glm::length(Vector3(world[2]))});
    const float radius = glm::length(m_size) / 2 * scale;
    const Vector3 offRay = glm::cross(ray.direction, middle - ray.origin); // as long as the distance to the ray
    // Allows a little more than the radius, for rounding errors.
    if (glm::dot(offRay, offRay) > radius * radius * 1.001f + 0.001f) return std::nullopt;
    if (glm::determinant(world) == 0) return std::nullopt; // the box is scaled to nothing

    const Matrix4 toLocal = glm::inverse(world);
    const Vector3 origin = Vector3(toLocal * Vector4(ray.origin, 1));
    const Vector3 direction = Vector3(toLocal * Vector4(ray.direction, 0));
    const Bounds box = GetLocalBounds();
    // The distances at which the ray enters and leaves the box, in units of the world: `direction` is scaled, too.
    float enter = 0;
    float leave = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        if (std::abs(direction[axis]) < 1e-6f) { // parallel to these two sides
            if (origin[axis] < box.min[axis] || origin[axis] > box.max[axis]) return std::nullopt;
            continue;
        }
        const float a = (box.min[axis] - origin[axis]) / direction[axis];
        const float b = (box.max[axis] - origin[axis]) / direction[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    if (enter > leave) return std::nullopt;
    return ColliderHit{const_cast<BoxCollider*>(this), ray.origin + ray.direction * enter, enter};
}

std::vector<ColliderHit> BoxCollider::HitAll(const Ray& ray)
{
    std::vector<ColliderHit> hits;
    HitAll(ray, hits);
    return hits;
}

void BoxCollider::HitAll(const Ray& ray, std::vector<ColliderHit>& hits)
{
    hits.clear();
    for (const BoxCollider* collider : *s_enabled)
        if (const auto hit = collider->Hit(ray)) hits.push_back(*hit);
    // The nearest last.
    std::ranges::sort(hits, [](const ColliderHit& a, const ColliderHit& b) { return IsNearer(b, a); });
}
