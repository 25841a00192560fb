#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <memory>
#include <vector>

class ActiveLetterTile;
struct Tile;

// Shows tiles in a grid. The player picks one of them.
class TilePicker : public Component {
public:
    using PickCallback = std::function<void(ActiveLetterTile& picked)>;

    // Returns the scene tiles that are offered. `removeScore` sets their scores to 0.
    std::vector<Ref<ActiveLetterTile>> EnablePicker(const std::vector<std::shared_ptr<Tile>>& tiles,
                                                    PickCallback callback, bool removeScore);
    // Removes the tiles that are still offered.
    void CancelPicker();

private:
    void TileClicked(ActiveLetterTile& tile);

    Ref<SceneObject> m_pickerGrid;
    float m_gridSpacing = 120; // from the middle of one tile to the next
    PickCallback m_callback;
    std::vector<Ref<ActiveLetterTile>> m_tiles;
    PUBLISH(TilePicker, Component, m_pickerGrid, m_gridSpacing)
};
