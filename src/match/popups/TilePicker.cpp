/*
 * Lays out placeholder tiles in a centred grid, lets them fly to their places and waits for a
 * click. `EnablePicker` fills `m_tiles` and keeps the callback; `TileClicked` takes the picked
 * tile out of that list, has `CancelPicker` remove the rest, puts the tile in play and then
 * reports it. Cancelling alone never runs the callback.
 */
#include "match/popups/TilePicker.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/drawing/Screen.h"
#include "platform/motion/Tweens.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(TilePicker)

namespace {

constexpr float GridWidth = Screen::DesignSize.x;
constexpr float FlightTime = 0.35f;
constexpr float DelayPerColumn = 0.1f;
constexpr float VanishTime = 0.15f;

} // namespace

std::vector<Ref<ActiveLetterTile>> TilePicker::EnablePicker(const std::vector<std::shared_ptr<Tile>>& tiles,
                                                            PickCallback callback, bool removeScore)
{
    // Tiles left from an earlier offer would otherwise stay in the grid beside the new ones.
    CancelPicker();
    m_callback = std::move(callback);
    m_pickerGrid->SetActive(true);

    const GameFlow& match = *GameFlow::Instance();
    const int count = static_cast<int>(tiles.size());
    // At least one column, as an empty list would otherwise lead to a division by zero below.
    const int columns = std::max(1, std::min(count, static_cast<int>(GridWidth / m_gridSpacing)));
    const int fullRows = count / columns;
    // Centres the columns and the full rows around the origin. With 6 tiles in 3 columns and a
    // spacing of 120, the first tile lies at (-120, 60) and the second row at y = -60. An
    // incomplete last row isn't counted and hangs below.
    const Vector3 first(static_cast<float>(1 - columns) * m_gridSpacing / 2,
                        static_cast<float>(fullRows - 1) * m_gridSpacing / 2, 0);
    for (int i = 0; i < count; ++i) {
        const auto column = static_cast<float>(i % columns), row = static_cast<float>(i / columns);
        // This changes the caller's tile, since the pointer is shared.
        if (removeScore) tiles[i]->m_score = 0;
        ActiveLetterTile& tile = match.GetTileBag().InstantiateNewPlaceholderTile(match.GetLocalPlayer(), tiles[i]);
        tile.OnClick.Add(this, &TilePicker::TileClicked);
        tile.SetDraggable(false);
        tile.GetObject().SetParent(m_pickerGrid.Get());
        MoveTo(tile.GetTransform(), first + Vector3(column, -row, 0) * m_gridSpacing, FlightTime, Ease::InCubic)
            .SetDelay(column * DelayPerColumn)
            .OnComplete([&tile] { tile.ShowFace(); });
        m_tiles.emplace_back(tile);
    }
    return m_tiles;
}

void TilePicker::TileClicked(ActiveLetterTile& tile)
{
    tile.OnClick.Remove(this, &TilePicker::TileClicked);
    // Must come before `CancelPicker`, which would discard the picked tile too.
    std::erase(m_tiles, &tile);
    CancelPicker(); // removes the other tiles
    TileBag& bag = GameFlow::Instance()->GetTileBag();
    const bool hasId = tile.GetTile()->m_id != -1;
    if (!hasId) bag.GiveTileAnId(*tile.GetTile());
    bag.SetTileInPlay(tile); // until now it was only on offer
    // The member is emptied before the call, so a callback that opens the picker again doesn't
    // lose its new callback.
    if (const PickCallback callback = std::exchange(m_callback, {})) callback(tile);
}

void TilePicker::CancelPicker()
{
    // The list is emptied first; a repeated call finds nothing to remove.
    for (const Ref<ActiveLetterTile>& tile : std::exchange(m_tiles, {})) {
        if (!tile) continue;
        tile->OnClick.Remove(this, &TilePicker::TileClicked);
        tile->DiscardTile(ActiveLetterTile::AnimationOptions::None);
        ScaleTo(tile->GetTransform(), 0, VanishTime, Ease::InCubic);
        // The object lives just long enough to finish shrinking.
        tile->GetObject().DestroyLater(VanishTime);
    }
}
