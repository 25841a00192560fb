/*
 * Reads curves and gradients from JSON, where short forms such as a lone ease, number or colour
 * are turned into the same lists of keys as the long form.
 */
#include "platform/motion/Curve.h"

#include "platform/motion/Gradient.h"

void ReadValue(const JsonValue& json, Curve& curve)
{
    std::vector<Key<float>> keys;
    if (json.IsText()) { // an ease, which leads from 0 to 1 within a second
        keys = {{0, 0}, {1, 1}};
        // A key's ease leads to it from the key before, so it belongs to the last key.
        ReadValue(json, keys.back().ease);
    } else if (json.IsNumber()) {
        keys = {{0, static_cast<float>(json.AsNumber())}};
    } else {
        ReadValue(json, keys);
    }
    curve = Curve(std::move(keys));
}

void ReadValue(const JsonValue& json, Gradient& gradient)
{
    if (json.IsObject()) {
        // A list that is absent leaves the gradient's present one as it was.
        if (const JsonValue colors = json["colors"]; colors.Exists()) ReadValue(colors, gradient.colors);
        if (const JsonValue alphas = json["alphas"]; alphas.Exists()) ReadValue(alphas, gradient.alphas);
        return;
    }
    // One colour, or one list of colours, also gives the alphas.
    std::vector<Key<Color>> colors(1);
    if (json.IsText())
        ReadValue(json, colors[0].value);
    else
        ReadValue(json, colors);
    gradient.alphas.clear();
    for (const Key<Color>& key : colors)
        gradient.alphas.push_back({key.time, key.value.a, key.ease});
    // Comes last, since the move empties the list that the loop reads.
    gradient.colors = std::move(colors);
}
