#pragma once

#include "platform/motion/Keys.h"

// A colour that changes over time, with separate keys for its alpha. In templates it is one colour, one list of keys,
// or a list for the colours and one for the alphas:
//
//     "m_color": [[0, "FFC34D"], [1, "D9503F00"]]
//     "m_color": {"colors": [[0, "FFC34D"], [1, "D9503F"]], "alphas": [[0, 0], [0.2, 1], [1, 0]]}
struct Gradient {
    std::vector<Key<Color>> colors{{0, {}}}; // their alpha is ignored
    std::vector<Key<float>> alphas{{0, 1}};

    Color At(float time) const { return ValueAt(colors, time).WithAlpha(ValueAt(alphas, time)); }
};

void ReadValue(const JsonValue& json, Gradient& gradient);
