#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <string>
#include <string_view>

// What the back of a player's tiles looks like: assets/tilebacks/NAME.json.
struct TilebackData {
    std::string nameKey;     // within "tileback." … ".name" and ".description"
    int32_t id = 0;          // by which players and matches know it
    std::string productName; // the product that grants it; empty: everybody has it
    std::string sprite;
    std::string tilebackEffect; // a template that lies on it; may be empty

    // In the player's language.
    std::string GetTileBackNameKey() const;
    std::string GetTileBackDescription() const;
    // Whether the player has it, or everybody does.
    bool IsOwned() const;

    static constexpr std::string_view AssetPrefix = "tileback";
    static std::shared_ptr<const TilebackData> Load(std::string_view name);
    FIELDS(TilebackData, nameKey, id, productName, sprite, tilebackEffect)
};
