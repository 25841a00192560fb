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

// Opens what lies above the board in a match. A camera of its own draws it.
class PopupManager : public Singleton<PopupManager> {
public:
    // The match has its result: whatever else is open above the board closes.
    Event<> OnResultWillShow;

    // The camera stays on until all who have turned it on have turned it off.
    void ShowPopupCamera(bool on);

    void ShowVsPopup();
    void ShowGameOverPopup(const EndState& end);
    // Once this is true nothing else opens, not even for a touch that began earlier.
    bool IsResultShown() const;
    void ShowSettingsPopup();
    // Over the darkened board, until it has been read.
    void ShowBanner(SceneObject& banner);

    // Offers these tiles, or `maxTiles` of them at random, and returns the offered ones.
    std::vector<Ref<ActiveLetterTile>> ShowTilePicker(std::vector<std::shared_ptr<Tile>> tiles, int maxTiles,
                                                      std::function<void(ActiveLetterTile& picked)> callback);
    void CancelTilePicker();

private:
    Ref<SceneObject> m_popupCamera;
    Ref<MatchPopup> m_gameOverPopup;
    Ref<MatchPopup> m_vsView;
    Ref<MatchPopup> m_settings;
    Ref<TilePicker> m_tilePicker;
    int m_CameraCount = 0;
    bool m_isPicking = false;
    PUBLISH(PopupManager, Singleton<PopupManager>, m_popupCamera, m_gameOverPopup, m_vsView, m_settings, m_tilePicker)
};
