#pragma once

#include "platform/motion/Keys.h"

// A number that changes over time. In templates it is a list of keys [time, value, ease], an ease that leads from 0 to
// 1 within a second, or one number that never changes:
//
//     "m_height": [[0, 0], [0.4, 1, "OutQuad"], [1, 0, "InQuad"]], "m_progress": "InOutSine", "m_strength": 1
class Curve {
public:
    // From 0 to 1 within a second.
    Curve() = default;
    explicit Curve(std::vector<Key<float>> keys) : m_keys(std::move(keys)) {}

    float At(float time) const { return ValueAt(m_keys, time); }
    float GetLastTime() const { return m_keys.empty() ? 0 : m_keys.back().time; }

    const std::vector<Key<float>>& Keys() const { return m_keys; }

private:
    std::vector<Key<float>> m_keys{{0, 0}, {1, 1}};
};

void ReadValue(const JsonValue& json, Curve& curve);
