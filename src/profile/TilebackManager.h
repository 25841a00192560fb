#pragma once

#include "platform/objects/Singleton.h"
#include "profile/TilebackData.h"

#include <vector>

class Sprite;

// Knows all tile backs.
class TilebackManager : public Singleton<TilebackManager> {
public:
    using TilebackRef = std::shared_ptr<const TilebackData>;

    // In the order in which they are offered.
    const std::vector<TilebackRef>& GetAllTileBacks() const { return m_tileBacks; }

    // Returns how many tile backs the player owns, without the free ones.
    int CountOwnedWithoutFree() const;

    // Shows the tile back with this id, or the default one if the id is unknown.
    void LoadTileBackForTile(Sprite& tile, int32_t id) const;
    // Returns null, and changes nothing, if that product includes no tile back.
    TilebackRef LoadTileBackForTile(Sprite& tile, std::string_view productName) const;

private:
    std::vector<TilebackRef> m_tileBacks;
    TilebackRef m_defaultTileBack;
    PUBLISH(TilebackManager, Singleton<TilebackManager>, m_tileBacks, m_defaultTileBack)
};
