#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

// A scene object's position, rotation and scale: the `Local` ones relative to its parent, the others in the world.
// Every object has exactly one transform.
class Transform final : public Component {
public:
    const Vector3& GetLocalPosition() const { return m_position; }
    const Quaternion& GetLocalRotation() const { return m_rotation; }
    const Vector3& GetLocalScale() const { return m_scale; }
    Vector3 GetLocalEulerAngles() const { return ToEulerAngles(m_rotation); }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vector3(scale)); }
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(FromEulerAngles(degrees)); }

    Vector3 GetPosition() const { return Vector3(GetWorldMatrix()[3]); }
    Quaternion GetRotation() const;
    Vector3 GetScale() const; // only approximate if a parent is both rotated and unevenly scaled
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(FromEulerAngles(degrees)); }

    Matrix4 GetLocalMatrix() const;
    const Matrix4& GetWorldMatrix() const;
    Vector3 TransformPoint(Vector3 local) const;
    Vector3 InverseTransformPoint(Vector3 world) const;

private:
    friend class SceneObject;
    friend class Template;
    void MarkMoved();

    Vector3 m_position{0, 0, 0};
    Quaternion m_rotation{1, 0, 0, 0};
    Vector3 m_scale{1, 1, 1};
    mutable Matrix4 m_world{1};
    mutable bool m_moved = true; // `m_world` is out of date
    PUBLISH(Transform, Component)
};
