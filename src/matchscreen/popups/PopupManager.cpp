/*
 * Counts requests for the popup camera and offers random tiles in a picker. `ShowTilePicker` makes
 * one request, which either the pick or `CancelTilePicker` takes back.
 */
#include "matchscreen/popups/PopupManager.h"

#include "matchscreen/popups/TilePicker.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(PopupManager)

void PopupManager::ShowPopupCamera(bool on)
{
    // Each `true` needs one `false`: with two popups open the count is 2, and closing one leaves
    // the camera on.
    m_CameraCount += on ? 1 : -1;
    if (m_popupCamera) m_popupCamera->SetActive(m_CameraCount > 0);
}

std::vector<Ref<ActiveLetterTile>> PopupManager::ShowTilePicker(std::vector<std::shared_ptr<Tile>> tiles, int maxTiles,
                                                                std::function<void(ActiveLetterTile& picked)> callback)
{
    const auto offered = static_cast<size_t>(std::max(maxTiles, 0));
    // Shuffles only the places that are offered, each from the tiles not yet placed, so no tile is
    // offered twice.
    for (size_t i = 0; i < offered && offered < tiles.size(); ++i)
        std::swap(tiles[i], tiles[Random::Range(static_cast<int32_t>(i), static_cast<int32_t>(tiles.size()))]);
    tiles.resize(std::min(offered, tiles.size()));

    ShowPopupCamera(true);
    m_isPicking = true;
    return m_tilePicker->EnablePicker(
        tiles,
        [this, callback = std::move(callback)](ActiveLetterTile& picked) {
            m_isPicking = false;
            ShowPopupCamera(false);
            callback(picked);
        },
        false);
}

void PopupManager::CancelTilePicker()
{
    m_tilePicker->CancelPicker();
    // Without the flag, cancelling when nothing is being picked would lower the camera's count
    // once too often.
    if (std::exchange(m_isPicking, false)) ShowPopupCamera(false);
}
