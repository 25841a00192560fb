#pragma once

#include "platform/drawing/Bounds.h"

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// One picture of the game's art, named after its file in assets/art. In templates "sprite:square_start".
struct SpriteArt {
    std::string name;
    float number = 0; // in `All`, for `Vertex::uv`
    Rect texture;     // what is shown of its picture, in texels; `top` is the smaller number
    Rect covered;     // what that part shows, in units from the sprite's origin
    Rect bounds;      // the whole drawing
    Rect borders;     // of a nine-slice: the widths that don't stretch

    // The picture in the file art/sprites.packed: premultiplied texels, the top row first, then its smaller versions,
    // each packed by itself.
    size_t start = 0;
    int width = 0, height = 0;
    std::vector<Rect> solid; // the larger parts that hide whatever lies below, in texels like `texture`

    bool IsSliced() const { return borders != Rect{}; }

    static constexpr std::string_view AssetPrefix = "sprite";
    // Null if there is none.
    static std::shared_ptr<const SpriteArt> Load(std::string_view name);
    static const SpriteArt* Find(std::string_view name);
    static std::span<const SpriteArt> All(); // by name
    // For an unknown name, returns a placeholder that is hard to overlook, and logs the name once.
    static std::shared_ptr<const SpriteArt> FindOrPlaceholder(std::string_view name);
};
