#pragma once

#include <glm/ext/quaternion_float.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>

// x right, y up, z away from the viewer; one unit is one pixel of a screen of 750 × 1334.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Color&) const = default;
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    // 0xRRGGBB, opaque.
    static constexpr Color Hex(uint32_t rgb)
    {
        return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
                static_cast<float>(rgb & 255) / 255, 1};
    }
};

constexpr float Lerp(float from, float to, float t) { return from + (to - from) * t; }
constexpr Color Lerp(Color from, Color to, float t)
{
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}
inline Vector2 Lerp(Vector2 from, Vector2 to, float t) { return from + (to - from) * t; }
inline Vector3 Lerp(Vector3 from, Vector3 to, float t) { return from + (to - from) * t; }
inline Vector4 Lerp(Vector4 from, Vector4 to, float t) { return from + (to - from) * t; }

// Euler angles are in degrees, and rotate about z, then x, then y. `ToEulerAngles` returns them in 0 … 360.
Quaternion FromEulerAngles(Vector3 degrees);
Vector3 ToEulerAngles(Quaternion rotation);
