#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <vector>

class CollectionTileBack;

// A grid of tile backs, 400 units wide and 200 high, with at least two rows and two columns. No screen uses it today.
class TileBackPage : public Component {
public:
    Event<CollectionTileBack&> OnSelected;

    // Creates the cells; does nothing if they exist.
    void UpdateTileBack();

private:
    Ref<CollectionTileBack> m_cellTemplate;
    int m_gridWidth = 4;
    int m_gridHeight = 2;
    std::vector<Ref<CollectionTileBack>> m_tileBackList; // row by row, from the bottom
    PUBLISH(TileBackPage, Component, m_cellTemplate, m_gridWidth, m_gridHeight)
};
