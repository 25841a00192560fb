/*
 * Passes each request to the shared manager together with the sprite of this component's own
 * object, so that object needs a `Sprite` component.
 */
#include "profile/TilebackLoader.h"

#include "platform/drawing/Sprite.h"
#include "profile/TilebackManager.h"

REGISTER_COMPONENT(TilebackLoader)

void TilebackLoader::LoadTileBack(int32_t id)
{
    TilebackManager::Instance()->LoadTileBackForTile(*GetComponent<Sprite>(), id);
}

std::shared_ptr<const TilebackData> TilebackLoader::LoadTileBack(std::string_view productName)
{
    return TilebackManager::Instance()->LoadTileBackForTile(*GetComponent<Sprite>(), productName);
}
