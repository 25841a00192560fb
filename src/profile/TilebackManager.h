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

    // How many of those that a product grants.
    int CountOwned() const;

    // An unknown id shows the default one.
    void LoadTileBackForTile(Sprite& tile, int32_t id) const;
    // Null, and no change, when no tile back has that product.
    TilebackRef LoadTileBackForTile(Sprite& tile, std::string_view productName) const;

private:
    std::vector<TilebackRef> m_tileBacks;
    TilebackRef m_defaultTileBack;
    PUBLISH(TilebackManager, Singleton<TilebackManager>, m_tileBacks, m_defaultTileBack)
};
