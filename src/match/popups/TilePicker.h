#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <memory>
#include <vector>

class ActiveLetterTile;
struct Tile;

// Offers tiles in a grid, of which the player picks one.
class TilePicker : public Component {
public:
    using PickCallback = std::function<void(ActiveLetterTile& picked)>;

    // Returns the offered tiles.
    std::vector<Ref<ActiveLetterTile>> EnablePicker(const std::vector<std::shared_ptr<Tile>>& tiles,
                                                    PickCallback callback, bool removeScore);
    // Takes away what is still on offer.
    void CancelPicker();

private:
    void TileClicked(ActiveLetterTile& tile);

    Ref<SceneObject> m_pickerGrid;
    float m_gridSpacing = 120;
    PickCallback m_callback;
    std::vector<Ref<ActiveLetterTile>> m_tiles;
    PUBLISH(TilePicker, Component, m_pickerGrid, m_gridSpacing)
};
