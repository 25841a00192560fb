/*
 * Finds the box around a transformed box from its center and half size, without visiting the eight
 * corners.
 */
#include "platform/drawing/Bounds.h"

Bounds Bounds::Moved(const Matrix4& matrix) const
{
    const Vector3 center = Vector3(matrix * Vector4(GetCenter(), 1));
    const Vector3 half = GetSize() * 0.5f;
    // Absolute values keep the reach from shrinking when the matrix turns or mirrors an axis.
    const Vector3 reach = glm::abs(Vector3(matrix[0])) * half.x + glm::abs(Vector3(matrix[1])) * half.y +
                          glm::abs(Vector3(matrix[2])) * half.z;
    return {center - reach, center + reach};
}
