/*
 * Opens what lies above the board and keeps the camera that draws it on for as long as something
 * needs it. Openers raise `m_CameraCount` through `ShowPopupCamera(true)`, and the matching
 * `false` comes from the popup itself, from the banner's last callback, or from picking or
 * cancelling a tile. The result of the match takes precedence: it cancels the tile picker first,
 * and the settings don't open over it.
 */
#include "match/popups/PopupManager.h"

#include "effects/screen/CameraEffects.h"
#include "match/popups/Dimmer.h"
#include "match/popups/MatchPopup.h"
#include "match/popups/TilePicker.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(PopupManager)

using SceneObjectExtensions::CustomActivate;

namespace {

constexpr float TintIntensity = 0.9f;
constexpr float Darkness = 0.7f;
constexpr float FadeInTime = 0.3f;
constexpr float FadeOutTime = 0.6f;
constexpr float NoDelay = 0;
constexpr const EndState* NoResult = nullptr;

} // namespace

void PopupManager::ShowPopupCamera(bool on)
{
    // With the settings and a banner open the count is 2; when the banner ends it falls to 1, and
    // the camera stays on for the settings.
    m_CameraCount += on ? 1 : -1;
    if (m_popupCamera) m_popupCamera->SetActive(m_CameraCount > 0);
}

void PopupManager::ShowVsPopup()
{
    ShowPopupCamera(true); // each popup turns the camera off when it closes
    m_vsView->ShowPopup(NoResult);
}

void PopupManager::ShowGameOverPopup(const EndState& end)
{
    if (Dimmer* dimmer = Dimmer::Instance()) dimmer->UnDim(); // objects that it keeps bright would cover the result
    CancelTilePicker();
    // Listeners close their own things here, before the result is opened.
    OnResultWillShow();
    ShowPopupCamera(true);
    m_gameOverPopup->ShowPopup(&end);
}

bool PopupManager::IsResultShown() const { return m_gameOverPopup->GetObject().IsActiveSelf(); }

void PopupManager::ShowSettingsPopup()
{
    // A second call would raise the camera count again, although the popup closes only once.
    if (m_settings->GetObject().IsActiveSelf() || IsResultShown()) return;
    ShowPopupCamera(true);
    if (CameraEffects* effects = CameraEffects::Main()) effects->ColorizeScreen(true, TintIntensity, FadeInTime);
    m_settings->ShowPopup(NoResult);
    CustomActivate(m_settings->GetObject(), true, NoDelay);
}

void PopupManager::ShowBanner(SceneObject& banner)
{
    // A banner that is already running keeps its one camera count and its one pair of callbacks.
    if (banner.IsActiveSelf()) return;
    ShowPopupCamera(true);
    if (CameraEffects* effects = CameraEffects::Main()) effects->DarkenScreen(true, Darkness, FadeInTime);
    CustomActivate(banner, true, NoDelay, [this, &banner] { // once the banner's animation has ended
        if (CameraEffects* effects = CameraEffects::Main())
            effects->DarkenScreen(/*fadeIn=*/false, /*intensity=*/0, FadeOutTime);
        // The camera is released only after the banner has been turned off, since it is what draws
        // the banner.
        CustomActivate(banner, false, /*delay=*/{}, [this] { ShowPopupCamera(false); });
    });
}

std::vector<Ref<ActiveLetterTile>> PopupManager::ShowTilePicker(std::vector<std::shared_ptr<Tile>> tiles, int maxTiles,
                                                                std::function<void(ActiveLetterTile& picked)> callback)
{
    // Swaps randomly chosen tiles to the front, and drops the others.
    const auto offered = static_cast<size_t>(std::max(maxTiles, 0));
    // A partial shuffle: step i draws from the tiles at i or later, so no tile is chosen twice.
    // With 10 tiles and `maxTiles` 3, only places 0 to 2 are filled.
    for (size_t i = 0; i < offered && offered < tiles.size(); ++i)
        std::swap(tiles[i], tiles[Random::Range(static_cast<int32_t>(i), static_cast<int32_t>(tiles.size()))]);
    // The smaller number is used because a larger size would add null tiles: 2 tiles with
    // `maxTiles` 3 stay 2.
    tiles.resize(std::min(offered, tiles.size()));

    ShowPopupCamera(true);
    m_isPicking = true;
    return m_tilePicker->EnablePicker(
        tiles,
        [this, callback = std::move(callback)](ActiveLetterTile& picked) {
            // The flag and the camera are settled before the callback runs, so the callback can
            // open the picker again.
            m_isPicking = false;
            ShowPopupCamera(false);
            callback(picked);
        },
        /*removeScore=*/false);
}

void PopupManager::CancelTilePicker()
{
    m_tilePicker->CancelPicker();
    // Only an open picker holds a camera count, so cancelling twice, or with nothing open, doesn't
    // lower it.
    if (std::exchange(m_isPicking, false)) ShowPopupCamera(false);
}
