#pragma once

#include "platform/json/Record.h"
#include "ui/layout/LayoutController.h"

// Places its children in rows, by their own sizes or with a fixed distance between them. Inactive children take up
// space, too.
class LayoutGrid : public LayoutController {
public:
    enum class HorizontalAlignment { Left = 0, Right = 1, Centre = 2 };

    void RepositionChildren() override;
    void SetNumberOfColumns(int columns) { m_numberOfColumns = columns; }
    int GetNumberOfRows() const;
    float GetFixedSpacingY() const { return m_fixedSpacingY; }

    // With fixed spacing, the size of the whole grid; otherwise only that of the largest child.
    Vector2 GetSize() const override;
    Bounds GetBounds() const override;

    void ClearChildren();          // at the end of the frame
    void ClearChildrenImmediate(); // at once

private:
    float MeasureWidth() const;

    HorizontalAlignment m_horizontalAlignment = HorizontalAlignment::Left;
    int m_numberOfColumns = 0;
    int m_paddingBetweenColumns = 0;
    float m_paddingBetweenRows = 0;
    bool m_useFixedSpacing = false;
    float m_fixedSpacingX = 0; // from one child's middle to the next
    float m_fixedSpacingY = 0;
    float m_paddingTop = 0;
    // With fixed spacing, the grid is aligned as if it had all columns, even with fewer children.
    bool m_forceUseAmountOfColumns = false;
    PUBLISH(LayoutGrid, LayoutController, m_horizontalAlignment, m_numberOfColumns, m_paddingBetweenColumns,
            m_paddingBetweenRows, m_useFixedSpacing, m_fixedSpacingX, m_fixedSpacingY, m_paddingTop,
            m_forceUseAmountOfColumns)
};
ENUMERATORS(LayoutGrid::HorizontalAlignment, Left, Right, Centre)
