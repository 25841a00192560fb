#pragma once

#include "platform/drawing/Bounds.h"

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// One picture of the game's art, named after its file in assets/art. Templates call it "sprite:NAME".
struct SpriteArt {
    std::string name;
    float number = 0; // the index in `All`; a float, as vertices carry it in `uv.z`
    Rect texels;      // the part of the picture that isn't empty; rows are counted from the top
    Rect covered;     // where that part is drawn, in units from the sprite's origin
    Rect bounds;      // of the whole drawing, with its empty edges, in the same units
    Rect borders;     // of a nine-slice: the widths of the edges that don't stretch

    // The picture is in the file art/sprites.packed, from the byte `start` on: first in its full size, then in smaller
    // ones, each half as wide and high as the one before. Each size is packed by itself. The texels are premultiplied,
    // and the top row comes first.
    size_t start = 0;
    int width = 0, height = 0;
    std::vector<Rect> solid; // the larger opaque parts, in texels

    bool IsSliced() const { return borders != Rect{}; }

    static constexpr std::string_view AssetPrefix = "sprite";
    // Both return null if there is no such sprite. Published fields are read through `Load`.
    static std::shared_ptr<const SpriteArt> Load(std::string_view name);
    static const SpriteArt* Find(std::string_view name);
    static std::span<const SpriteArt> All(); // sorted by name
    // If there is no such sprite, returns a placeholder that is hard to overlook, and logs the name once.
    static std::shared_ptr<const SpriteArt> FindOrPlaceholder(std::string_view name);
};
