#include "ui/layout/FixedLayout.h"

#include "platform/objects/SceneObject.h"
#include "ui/display/DisplayUtils.h"

#include <algorithm>

REGISTER_COMPONENT(FixedLayout)

namespace {

// Returns the bounds of what a child shows, relative to its origin, in its parent's units.
Bounds ScaledBounds(const SceneObject& child)
{
    const Bounds bounds = DisplayUtils::GetRendererBoundsInChildren(child.GetTransform());
    const Vector3 scale = child.GetTransform().GetLocalScale();
    return {bounds.min * scale, bounds.max * scale};
}

} // namespace

void FixedLayout::RepositionChildren()
{
    const int children = GetNumberOfActiveChildren();
    numberOfRows = 0;
    if (children == 0) return;
    // With fewer children than columns, the grid is only as wide as its children, unless `m_forceUseAmountOfColumns`
    // is set.
    const int columns =
        std::max(1, m_forceUseAmountOfColumns ? m_numberOfColumns : std::min(children, m_numberOfColumns));
    numberOfRows = (children + columns - 1) / columns;

    const Vector2 pitch = m_cellDimensions + m_cellPadding;
    const Vector2 total = pitch * Vector2(columns, numberOfRows) - m_cellPadding;
    // The alignments count from 0 to 2. With 0, left and top, the grid's upper left corner is at the origin.
    const Vector2 start(-total.x * static_cast<float>(m_horizontalAlignment) / 2,
                        total.y * static_cast<float>(m_verticalAlignment) / 2);
    int cell = 0;
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        const SceneObject& child = GetObject().GetChild(i);
        if (!child.IsActiveSelf()) continue;
        const Vector2 center = m_cellDimensions * 0.5f + pitch * Vector2(cell % columns, cell / columns);
        Vector3 position(start.x + center.x, start.y - center.y, 0);
        if (!m_ignoreBounds) position += OffsetInCell(child);
        child.GetTransform().SetLocalPosition(position);
        ++cell;
    }
}

// Returns where the child's origin belongs, relative to the middle of its cell.
Vector3 FixedLayout::OffsetInCell(const SceneObject& child) const
{
    const Bounds bounds = ScaledBounds(child);
    const Vector2 freeSpace = (m_cellDimensions - Vector2(bounds.GetSize())) * 0.5f;
    Vector3 offset = -bounds.GetCenter();
    if (m_flattenZPosition) offset.z = 0;
    // For these alignments, too, 1 is the middle.
    offset.x += freeSpace.x * (static_cast<float>(m_cellHorizontalAlignment) - 1);
    offset.y += freeSpace.y * (1 - static_cast<float>(m_cellVerticalAlignment));
    return offset;
}

void FixedLayout::SetNumberOfColumns(int columns)
{
    m_numberOfColumns = columns;
    RepositionChildren();
}

int FixedLayout::GetNumberOfActiveChildren() const
{
    int count = 0;
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i)
        count += GetObject().GetChild(i).IsActiveSelf();
    return count;
}

void FixedLayout::CalculateMaximumCellDimensions()
{
    Vector2 largest(0, 0);
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        const SceneObject& child = GetObject().GetChild(i);
        if (!child.IsActiveSelf()) continue;
        const Vector2 size(ScaledBounds(child).GetSize());
        if (size.x >= largest.x && size.y >= largest.y) largest = size;
    }
    m_cellDimensions = largest;
}
