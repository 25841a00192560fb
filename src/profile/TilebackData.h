#pragma once

#include "platform/json/Record.h"

#include <memory>
#include <string>
#include <string_view>

// What the back of a player's tiles looks like: assets/tilebacks/NAME.json.
struct TilebackData {
    std::string nameKey;     // the texts' keys are "tileback." + `nameKey` + ".name" or ".description"
    int32_t id = 0;          // in players' documents and in matches
    std::string productName; // the product that includes it; empty if all players have it
    std::string sprite;
    std::string tilebackEffect; // a template that is placed on the tile; may be empty

    // Return the texts themselves, in the player's language.
    std::string GetTileBackNameKey() const;
    std::string GetTileBackDescription() const;
    // Whether the player has this tile back. True for all players if no product includes it.
    bool IsOwned() const;

    static constexpr std::string_view AssetPrefix = "tileback";
    static std::shared_ptr<const TilebackData> Load(std::string_view name);
    FIELDS(TilebackData, nameKey, id, productName, sprite, tilebackEffect)
};
