/*
 * Looks up a tile back in the manager's list, by id or by product, and puts it on a tile. The two
 * lookups differ when nothing matches: by id the default is shown, by product the tile stays as it
 * was. Texts and ownership are asked for on each call and not kept here.
 */
#include "profile/TilebackManager.h"

#include "platform/drawing/Sprite.h"
#include "platform/files/AuthoredRecord.h"
#include "platform/objects/SceneObject.h"
#include "services/commerce/CommerceHelper.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(TilebackManager)

namespace {

// The tile's children are the effect of the previous tile back.
void Show(const TilebackData& tileBack, Sprite& tile)
{
    SceneObject& object = tile.GetObject();
    // Ends only because `Destroy` takes the child from its parent at once; the first child is then
    // the next one.
    while (object.GetChildCount() > 0)
        object.GetChild(0).Destroy();
    tile.SetSprite(tileBack.sprite);
    // The effect takes the tile's layer in its whole tree.
    if (!tileBack.tilebackEffect.empty())
        SceneObject::Instantiate(tileBack.tilebackEffect, &object).SetLayerOfTree(object.GetLayer());
}

} // namespace

std::shared_ptr<const TilebackData> TilebackData::Load(std::string_view name)
{
    return LoadAuthored<TilebackData>("tilebacks/" + std::string(name) + ".json");
}

std::string TilebackData::GetTileBackNameKey() const { return Text("tileback." + nameKey + ".name"); }

std::string TilebackData::GetTileBackDescription() const { return Text("tileback." + nameKey + ".description"); }

bool TilebackData::IsOwned() const { return productName.empty() || CommerceHelper::IsUserOwningProduct(productName); }

int TilebackManager::CountOwnedWithoutFree() const
{
    // `IsOwned` is also true for free tile backs, so the product's name is tested first.
    return static_cast<int>(std::ranges::count_if(
        m_tileBacks, [](const auto& tileBack) { return !tileBack->productName.empty() && tileBack->IsOwned(); }));
}

void TilebackManager::LoadTileBackForTile(Sprite& tile, int32_t id) const
{
    const auto found = std::ranges::find(m_tileBacks, id, &TilebackData::id);
    // `m_defaultTileBack` must be set, since an unknown id dereferences it.
    Show(found == m_tileBacks.end() ? *m_defaultTileBack : **found, tile);
}

TilebackManager::TilebackRef TilebackManager::LoadTileBackForTile(Sprite& tile, std::string_view productName) const
{
    // The first match wins. An empty name matches the first free tile back.
    const auto found = std::ranges::find(m_tileBacks, productName, &TilebackData::productName);
    if (found == m_tileBacks.end()) return nullptr;
    Show(**found, tile);
    return *found;
}
