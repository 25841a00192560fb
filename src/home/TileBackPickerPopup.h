#pragma once

#include "platform/motion/Tween.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class BoxCollider;
class CollectionTileBack;
class FixedLayout;
class SceneObject;
class Transform;
class ViewController;

// Offers all tile backs. Above them it shows the letter tile of the home page, enlarged and with the chosen back.
class TileBackPickerPopup : public Component {
protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void OnWillShow();
    void OnWillHide();
    void SetUpCells();
    void TileBackSelected(CollectionTileBack& cell);
    void ShowChoice();
    void ReturnTile();

    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_selectedTileBack; // the home page's tile
    std::vector<Ref<CollectionTileBack>> m_allTiles;
    Ref<Transform> m_tileHighlightPosition;
    Ref<FixedLayout> m_fixedLayout;

    Ref<BoxCollider> m_menuTileBoxCollider;
    Vector3 m_tileMenuOriginalPosition{0, 0, 0};
    Quaternion m_tileMenuOriginalRotation{1, 0, 0, 0};
    Vector3 m_tileMenuOriginalScale{1, 1, 1};
    bool m_holdsTile = false;        // the home page's tile is here, or on its way
    Vector3 m_tilePosition{0, 0, 0}; // where the tile is shown, in the world
    Tween m_arrival;                 // moves the tile to `m_tilePosition`
    PUBLISH(TileBackPickerPopup, Component, m_viewController, m_selectedTileBack, m_allTiles, m_tileHighlightPosition,
            m_fixedLayout)
};
