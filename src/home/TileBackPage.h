#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <vector>

class CollectionTileBack;

// Places for tile backs in even rows, 400 units wide and 200 high. A grid has two rows and columns at least.
// No screen shows it today.
class TileBackPage : public Component {
public:
    Event<CollectionTileBack&> OnSelected;

    // Makes the places, once.
    void UpdateTileBack();

private:
    Ref<CollectionTileBack> m_cellTemplate;
    int m_gridWidth = 4;
    int m_gridHeight = 2;
    std::vector<Ref<CollectionTileBack>> m_tileBackList; // row by row, the lowest first
    PUBLISH(TileBackPage, Component, m_cellTemplate, m_gridWidth, m_gridHeight)
};
