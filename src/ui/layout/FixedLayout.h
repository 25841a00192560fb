#pragma once

#include "platform/json/Record.h"
#include "ui/layout/LayoutController.h"

// Places the active children in a grid of cells of one size.
//
//     {"type": "FixedLayout", "m_cellDimensions": [300, 100], "m_cellPadding": [20, 16], "m_numberOfColumns": 2}
class FixedLayout : public LayoutController {
public:
    enum class HorizontalAlignment { Left = 0, Centre = 1, Right = 2 };
    enum class VerticalAlignment { Top = 0, Middle = 1, Bottom = 2 };

    void RepositionChildren() override;
    // Also places the children.
    void SetNumberOfColumns(int columns);
    Vector2 GetCellDimensions() const { return m_cellDimensions; }
    void SetCellDimensions(float x, float y) { m_cellDimensions = {x, y}; }
    Vector2 GetCellPadding() const { return m_cellPadding; }
    void SetCellPadding(float x, float y) { m_cellPadding = {x, y}; }
    // As of the last `RepositionChildren`.
    int GetNumberOfRows() const { return numberOfRows; }
    int GetNumberOfActiveChildren() const;
    // Makes the cells as large as the child that is the largest in both directions.
    void CalculateMaximumCellDimensions();

    // The distance from one cell to the next.
    Vector2 GetSize() const override { return m_cellDimensions + m_cellPadding; }
    Bounds GetBounds() const override { return {}; }

private:
    Vector3 OffsetInCell(const SceneObject& child) const;

    VerticalAlignment m_verticalAlignment = VerticalAlignment::Top; // of the grid, around the object's origin
    HorizontalAlignment m_horizontalAlignment = HorizontalAlignment::Left;
    VerticalAlignment m_cellVerticalAlignment = VerticalAlignment::Middle; // of a child in its cell
    HorizontalAlignment m_cellHorizontalAlignment = HorizontalAlignment::Centre;
    bool m_flattenZPosition = false; // puts the origins of all children at z = 0
    bool m_ignoreBounds = false;     // aligns the children's origins rather than what they show
    Vector2 m_cellDimensions{0, 0};
    Vector2 m_cellPadding{0, 0}; // between the cells
    int m_numberOfColumns = 0;
    bool m_forceUseAmountOfColumns = false; // the grid keeps the width of all columns, even with fewer children
    int numberOfRows = 0;
    PUBLISH(FixedLayout, LayoutController, m_verticalAlignment, m_horizontalAlignment, m_cellVerticalAlignment,
            m_cellHorizontalAlignment, m_flattenZPosition, m_ignoreBounds, m_cellDimensions, m_cellPadding,
            m_numberOfColumns, m_forceUseAmountOfColumns)
};
ENUMERATORS(FixedLayout::HorizontalAlignment, Left, Centre, Right)
ENUMERATORS(FixedLayout::VerticalAlignment, Top, Middle, Bottom)
