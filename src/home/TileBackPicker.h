#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "profile/TilebackData.h"

#include <memory>
#include <string_view>
#include <vector>

class ClickableItem;
class SceneObject;
class TextMesh;
class TilebackLoader;
class ViewController;

// Lets the player page through their tile backs, and chooses the one that is shown when the view closes.
class TileBackPicker : public Component {
public:
    // Raised when the player has chosen another tile back.
    static Event<>& OnTileBackChanged();
    // `productName`: the product that grants the tile back. If it is empty, all players own the tile back.
    static bool OwnsTileBack(std::string_view productName);

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void MoveSelection(int direction);
    void SetTileData();
    void MarkAllAsSeen();
    void SaveSelectedTile();

    Ref<ClickableItem> m_nextButton;
    Ref<ClickableItem> m_previousButton;
    Ref<TextMesh> m_tileName;
    Ref<TextMesh> m_rewardedFrom; // says how players get the tile back
    Ref<TilebackLoader> m_tileLoader;
    Ref<ViewController> m_viewController;
    std::vector<Ref<SceneObject>> m_toggleButtons; // hidden if there is only one tile back
    int m_currentTileBackIndex = 0;
    std::vector<std::shared_ptr<const TilebackData>> filteredTilebacks; // offered to the player
    PUBLISH(TileBackPicker, Component, m_nextButton, m_previousButton, m_tileName, m_rewardedFrom, m_tileLoader,
            m_viewController, m_toggleButtons)
};
