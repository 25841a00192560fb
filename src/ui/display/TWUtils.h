#pragma once

#include <string_view>

class SceneObject;

// Moves an object tree to another layer, and so to another camera, or to another sorting layer. A popup lifts things
// above its shade this way. Inactive objects go along.
class TWUtils {
public:
    static constexpr std::string_view m_defaultLayerName = "Default"; // a layer and a sorting layer
    static constexpr std::string_view m_mainPopupLayerName = "_MainPopup";
    static constexpr std::string_view m_boardPopupLayerName = "_BoardPopup";
    static constexpr std::string_view m_mainPerspectiveLayerName = "_MainPerspective";
    static constexpr std::string_view m_menuOverlayLayerName = "MenuOverlay";   // a sorting layer
    static constexpr std::string_view m_boardOverlayLayerName = "BoardOverlay"; // a sorting layer

    // If the object is on the layer already, the objects below it stay on theirs.
    static void SetLayer(SceneObject& object, std::string_view layer);
    static void SetSortingLayer(SceneObject& object, std::string_view layer);
    static void SetSortingLayer(SceneObject& object, std::string_view layer, int sortingOrder);

    static void ChangeObjectsToMainPopupLayer(SceneObject& object) { SetLayer(object, m_mainPopupLayerName); }
    static void ChangeObjectsToBoardPopupLayer(SceneObject& object) { SetLayer(object, m_boardPopupLayerName); }
    static void ChangeObjectsToDefaultLayer(SceneObject& object) { SetLayer(object, m_defaultLayerName); }
    static void ChangeObjectsToPerspeciveLayer(SceneObject& object) { SetLayer(object, m_mainPerspectiveLayerName); }
    static void SetSortingLayerMenuOverlay(SceneObject& object) { SetSortingLayer(object, m_menuOverlayLayerName); }
    static void SetSortingLayerBoardOverlay(SceneObject& object) { SetSortingLayer(object, m_boardOverlayLayerName); }
    static void SetSortingLayerDefault(SceneObject& object) { SetSortingLayer(object, m_defaultLayerName); }
};
