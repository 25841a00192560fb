#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <memory>
#include <vector>

class ActiveLetterTile;
class EndState;
class MatchPopup;
class TilePicker;
struct Tile;

// Opens the popups, banners and the tile picker of a match. A camera of their own draws them above the board.
class PopupManager : public Singleton<PopupManager> {
public:
    // Raised before the result of the match is shown. Whatever else is open above the board has to close.
    Event<> OnResultWillShow;

    // Turns the popups' camera on or off. The calls are counted: the camera stays on until each `true` was followed by
    // a `false`.
    void ShowPopupCamera(bool on);

    void ShowVsPopup();
    void ShowGameOverPopup(const EndState& end);
    // Once the result is shown, nothing else may open, not even for a touch that began earlier.
    bool IsResultShown() const;
    void ShowSettingsPopup();
    // Shows the banner over the darkened board until its animation has ended.
    void ShowBanner(SceneObject& banner);

    // Offers the player up to `maxTiles` of these tiles, chosen at random. Returns the scene tiles that are offered.
    std::vector<Ref<ActiveLetterTile>> ShowTilePicker(std::vector<std::shared_ptr<Tile>> tiles, int maxTiles,
                                                      std::function<void(ActiveLetterTile& picked)> callback);
    void CancelTilePicker();

private:
    Ref<SceneObject> m_popupCamera;
    Ref<MatchPopup> m_gameOverPopup;
    Ref<MatchPopup> m_vsView;
    Ref<MatchPopup> m_settings;
    Ref<TilePicker> m_tilePicker;
    int m_CameraCount = 0;    // see `ShowPopupCamera`
    bool m_isPicking = false; // the tile picker is open
    PUBLISH(PopupManager, Singleton<PopupManager>, m_popupCamera, m_gameOverPopup, m_vsView, m_settings, m_tilePicker)
};
