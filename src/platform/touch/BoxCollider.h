#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/objects/Component.h"

#include <optional>
#include <vector>

class BoxCollider;
struct Ray;

struct ColliderHit {
    BoxCollider* collider; // hit.collider->GetComponent<BoardSquare>() is a component of the same object
    Vector3 point;
    float distance; // from the ray's origin
};

// A box in which its object can be touched, or hit by a ray. The box moves, rotates and scales with the object.
//
//     {"type": "BoxCollider", "m_size": [100, 100]}
class BoxCollider : public Component {
public:
    Vector3 GetSize() const { return m_size; }
    void SetSize(Vector3 size) { m_size = size; }
    Vector3 GetCenter() const { return m_center; }
    void SetCenter(Vector3 center) { m_center = center; }
    Bounds GetLocalBounds() const { return {m_center - m_size * 0.5f, m_center + m_size * 0.5f}; }
    Bounds GetBounds() const; // in world coordinates

    // Returns where the ray enters the box, if it does.
    std::optional<ColliderHit> Hit(const Ray& ray) const;
    // Returns every enabled collider that the ray hits, the nearest last. Of equally near ones, that which is later in
    // the tree of objects counts as nearer.
    static std::vector<ColliderHit> HitAll(const Ray& ray);
    // The same, but replaces the content of the caller's list, so that its memory can be used again in the next frame.
    static void HitAll(const Ray& ray, std::vector<ColliderHit>& hits);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vector3 m_size{100, 100, 0};
    Vector3 m_center{0, 0, 0};
    PUBLISH(BoxCollider, Component, m_size, m_center)
};
