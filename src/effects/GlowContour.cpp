/*
 * Samples a curve at 256 evenly spaced places and stores the values in a texture one pixel high.
 */
#include "effects/GlowContour.h"

#include "platform/drawing/Texture.h"
#include "platform/motion/Curve.h"

#include <algorithm>

std::shared_ptr<const Texture> BakeContour(const Curve& curve)
{
    constexpr int Width = 256;
    const auto contour = std::make_shared<Texture>(Width, 1);
    for (int i = 0; i < Width; ++i) {
        const float value = std::clamp(curve.At(static_cast<float>(i) / Width), 0.0f, 1.0f);
        // Adding 0.5 rounds to the nearest level: 0.5 becomes 128, not 127.
        const auto level = static_cast<uint8_t>(value * 255 + 0.5f);
        contour->SetPixel(i, 0, {level, level, level, level});
    }
    contour->Apply();
    return contour;
}
