#pragma once

#include "platform/objects/Component.h"
#include "profile/TilebackData.h"

// Shows tile backs on the sprite of its own object.
class TilebackLoader : public Component {
public:
    void LoadTileBack(int32_t id);
    // Returns null, and changes nothing, if that product includes no tile back.
    std::shared_ptr<const TilebackData> LoadTileBack(std::string_view productName);

private:
    PUBLISH(TilebackLoader, Component)
};
