#pragma once

#include "platform/drawing/Bounds.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>

// One picture of the atlas, named after its file in assets/art. In templates "sprite:square_start".
struct SpriteArt {
    std::string name;
    float page = 0;
    Rect texture; // in the page, 0 … 1; `top` is the smaller number, since pages are stored from the top
    Rect covered; // what that part of the page shows, in units from the sprite's origin
    Rect bounds;  // the whole drawing
    Rect borders; // of a nine-slice: the widths that don't stretch

    bool IsSliced() const { return borders != Rect{}; }

    static constexpr std::string_view AssetPrefix = "sprite";
    // Null if there is none.
    static std::shared_ptr<const SpriteArt> Load(std::string_view name);
    static const SpriteArt* Find(std::string_view name);
    static std::span<const SpriteArt> All(); // by name
    // For an unknown name a placeholder that nobody overlooks, and one line in the log.
    static std::shared_ptr<const SpriteArt> FindOrPlaceholder(std::string_view name);
};
