/*
 * Fills the page once with copies of a template cell, evenly spaced, and passes their selections
 * on through the page's own event.
 */
#include "home/TileBackPage.h"

#include "collection/CollectionTileBack.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(TileBackPage)

// Creates the cells, unless they exist.
void TileBackPage::UpdateTileBack()
{
    constexpr float Width = 400, Height = 200;

    if (!m_tileBackList.empty()) return;
    for (int row = 0; row < m_gridHeight; ++row)
        for (int column = 0; column < m_gridWidth; ++column) {
            auto& cell = SceneObject::Instantiate(*m_cellTemplate, &GetObject());
            // Dividing by the count less one puts the outer cells on the edges: four columns stand
            // at x = -200, -66.7, 66.7 and 200, two rows at y = 0 and 200.
            cell.GetTransform().SetLocalPosition(
                {-Width / 2 + Width / static_cast<float>(m_gridWidth - 1) * static_cast<float>(column),
                 Height / static_cast<float>(m_gridHeight - 1) * static_cast<float>(row), 0});
            // Inside the lambda, `OnSelected` is the page's event, not the cell's.
            cell.OnSelected.Add(this, [this](CollectionTileBack& selected) { OnSelected(selected); });
            m_tileBackList.emplace_back(cell);
        }
}
