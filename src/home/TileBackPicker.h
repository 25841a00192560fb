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

// Pages through the tile backs that the player has. The one that is shown when its view closes is the choice.
class TileBackPicker : public Component {
public:
    // The player has chosen another one.
    static Event<>& OnTileBackChanged();
    // All players have the tile backs that no product grants.
    static bool OwnsTileBack(std::string_view productName);

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Turn(int direction);
    void SetTileData();
    void RememberSeen();
    void SaveSelectedTile();

    Ref<ClickableItem> m_nextButton;
    Ref<ClickableItem> m_previousButton;
    Ref<TextMesh> m_tileName;
    Ref<TextMesh> m_rewardedFrom;
    Ref<TilebackLoader> m_tileLoader;
    Ref<ViewController> m_viewController;
    std::vector<Ref<SceneObject>> m_toggleButtons; // there while there is a choice
    int m_currentTileBackIndex = 0;
    std::vector<std::shared_ptr<const TilebackData>> filteredTilebacks;
    PUBLISH(TileBackPicker, Component, m_nextButton, m_previousButton, m_tileName, m_rewardedFrom, m_tileLoader,
            m_viewController, m_toggleButtons)
};
