/*
 * Stores an object's place relative to its parent and derives its place in the world from that.
 * The setters change a local value and mark the object and its descendants as moved; a world
 * matrix is rebuilt when it is next read. World positions and rotations are converted through the
 * parent before they are stored.
 */
#include "platform/objects/Transform.h"

#include "platform/objects/SceneObject.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

REGISTER_COMPONENT(Transform)

void Transform::SetLocalPosition(Vector3 position)
{
    m_position = position;
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    m_rotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale)
{
    m_scale = scale;
    MarkMoved();
}

Quaternion Transform::GetRotation() const
{
    // Multiplied up the chain of parents, as the world matrix has scale mixed into its rotation.
    const SceneObject* parent = GetObject().GetParent();
    return parent ? parent->GetTransform().GetRotation() * m_rotation : m_rotation;
}

Vector3 Transform::GetScale() const
{
    const Matrix4& world = GetWorldMatrix();
    const Vector3 lengths(glm::length(Vector3(world[0])), glm::length(Vector3(world[1])),
                          glm::length(Vector3(world[2])));
    // Lengths have no sign, so each axis takes the sign of the object's own scale. 0 counts as positive.
    constexpr float AlmostNothing = 1e-30f;
    return lengths * glm::sign(m_scale + Vector3(AlmostNothing));
}

void Transform::SetPosition(Vector3 position)
{
    const SceneObject* parent = GetObject().GetParent();
    // Under an unrotated parent at x = 10 with scale 2, a world x of 16 is stored as 3.
    SetLocalPosition(parent ? parent->GetTransform().InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    const SceneObject* parent = GetObject().GetParent();
    SetLocalRotation(parent ? glm::inverse(parent->GetTransform().GetRotation()) * rotation : rotation);
}

Matrix4 Transform::GetLocalMatrix() const
{
    const glm::mat3 rotation = glm::mat3_cast(m_rotation);
    // Scale applies first, then rotation, then position.
    return {Vector4(rotation[0] * m_scale.x, 0), Vector4(rotation[1] * m_scale.y, 0),
            Vector4(rotation[2] * m_scale.z, 0), Vector4(m_position, 1)};
}

const Matrix4& Transform::GetWorldMatrix() const
{
    if (m_moved) {
        const SceneObject* parent = GetObject().GetParent();
        // Reading the parent's matrix also clears the parent's mark. The early return in
        // `MarkMoved` relies on this: no up-to-date transform may sit below a marked one.
        m_world = parent ? parent->GetTransform().GetWorldMatrix() * GetLocalMatrix() : GetLocalMatrix();
        m_moved = false;
    }
    return m_world;
}

Vector3 Transform::TransformPoint(Vector3 local) const { return Vector3(GetWorldMatrix() * Vector4(local, 1)); }

Vector3 Transform::InverseTransformPoint(Vector3 world) const
{
    const Matrix4& matrix = GetWorldMatrix();
    // Something scaled to nothing has no inverse matrix, so only its position is subtracted.
    constexpr float SmallestVolume = 1e-20f;
    // Scales of 1e-7 on all three axes give a determinant of 1e-21, which counts as nothing.
    if (std::abs(glm::determinant(glm::mat3(matrix))) < SmallestVolume) return world - Vector3(matrix[3]);
    return Vector3(glm::inverse(matrix) * Vector4(world, 1));
}

void Transform::MarkMoved()
{
    // The children of a transform that is marked already are marked, too.
    if (std::exchange(m_moved, true)) return;
    const SceneObject& object = GetObject();
    for (size_t i = 0; i < object.GetChildCount(); ++i)
        object.GetChild(i).GetTransform().MarkMoved();
}
