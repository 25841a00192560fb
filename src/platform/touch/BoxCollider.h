#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/objects/Component.h"

#include <optional>
#include <vector>

class BoxCollider;
struct Ray;

struct ColliderHit {
    BoxCollider* collider; // its components: hit.collider->GetComponent<BoardSquare>()
    Vector3 point;
    float distance;
};

// The area that can be touched or found by a ray, along the axes of its object.
//
//     {"type": "BoxCollider", "m_size": [100, 100]}
class BoxCollider : public Component {
public:
    Vector3 GetSize() const { return m_size; }
    void SetSize(Vector3 size) { m_size = size; }
    Vector3 GetCenter() const { return m_center; }
    void SetCenter(Vector3 center) { m_center = center; }
    Bounds GetLocalBounds() const { return {m_center - m_size * 0.5f, m_center + m_size * 0.5f}; }
    // In the world.
    Bounds GetBounds() const;

    std::optional<ColliderHit> Hit(const Ray& ray) const;
    // Every enabled collider on the ray, from far to near; of two equally near ones the later in the tree comes last.
    static std::vector<ColliderHit> HitAll(const Ray& ray);
    // The same, but fills the caller's list, for code that needs it every frame.
    static void HitAll(const Ray& ray, std::vector<ColliderHit>& hits);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vector3 m_size{100, 100, 0};
    Vector3 m_center{0, 0, 0};
    PUBLISH(BoxCollider, Component, m_size, m_center)
};
