#include "platform/objects/Math.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <cmath>

Quaternion FromEulerAngles(Vector3 degrees)
{
    const Vector3 half = glm::radians(degrees) * 0.5f;
    const Quaternion x(std::cos(half.x), std::sin(half.x), 0, 0);
    const Quaternion y(std::cos(half.y), 0, std::sin(half.y), 0);
    const Quaternion z(std::cos(half.z), 0, 0, std::sin(half.z));
    return y * x * z;
}

Vector3 ToEulerAngles(Quaternion rotation)
{
    const glm::mat3 m = glm::mat3_cast(rotation); // m[column][row]
    const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles(std::asin(sinX), 0, 0);
    constexpr float AlmostOne = 0.999999f;
    if (std::abs(sinX) < AlmostOne) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else { // straight up or down, y and z rotate about the same axis, so z stays 0
        angles.x = std::copysign(glm::half_pi<float>(), sinX);
        angles.y = std::atan2(-m[0][2], m[0][0]);
    }
    angles = glm::degrees(angles);
    constexpr float Rounding = 1e-4f; // an angle that is just below 0 becomes 0, not 360
    for (int i = 0; i < 3; ++i)
        if (angles[i] < -Rounding)
            angles[i] += 360;
        else if (angles[i] < 0)
            angles[i] = 0;
    return angles;
}
