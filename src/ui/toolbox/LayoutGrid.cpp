/*
 * Places children in rows from the top left, then shifts them all to the left for the other
 * alignments. A cursor runs along each row and goes back to x = 0 for the next. `GetSize` and
 * `GetBounds` work from the settings and the children, not from the positions set here.
 */
#include "ui/toolbox/LayoutGrid.h"

#include "platform/objects/SceneObject.h"
#include "ui/display/DisplayUtils.h"

#include <algorithm>

REGISTER_COMPONENT(LayoutGrid)

void LayoutGrid::RepositionChildren()
{
    Vector2 position(0, -m_paddingTop);
    int column = 0;
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        const SceneObject& child = GetObject().GetChild(i);
        const Vector3 size = m_useFixedSpacing
                                 ? Vector3(m_fixedSpacingX, m_fixedSpacingY, 0)
                                 : DisplayUtils::GetRendererBoundsOfSceneObjectAndAllChildren(child).GetSize();
        // The cursor is at the child's left edge, and the child goes half a width further: with a
        // fixed spacing of 100, to 50, 150 and 250.
        position.x += size.x / 2;
        child.GetTransform().SetLocalPosition({position, child.GetTransform().GetLocalPosition().z});
        if (column < m_numberOfColumns - 1) {
            position.x += size.x / 2 + (m_useFixedSpacing ? 0 : static_cast<float>(m_paddingBetweenColumns));
            ++column;
        } else {
            // Without fixed spacing, the last child's height is that of the row.
            position = {0, position.y - size.y - (m_useFixedSpacing ? 0 : m_paddingBetweenRows)};
            column = 0;
        }
    }

    if (m_horizontalAlignment == HorizontalAlignment::Left) return; // the rows begin at the origin already
    // Three columns of 100 reach from 0 to 300. Centring moves them by 150, to -150 … 150; `Right`
    // moves them by 300, so that they end at the origin.
    const float shift = MeasureWidth() / (m_horizontalAlignment == HorizontalAlignment::Centre ? 2 : 1);
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        Transform& child = GetObject().GetChild(i).GetTransform();
        child.SetLocalPosition(child.GetLocalPosition() - Vector3(shift, 0, 0));
    }
}

float LayoutGrid::MeasureWidth() const
{
    // Measures the children where they are now, so they must have been placed before.
    if (!m_useFixedSpacing) return DisplayUtils::GetRendererBoundsOfSceneObjectAndAllChildren(GetObject()).GetSize().x;
    const int children = static_cast<int>(GetObject().GetChildCount());
    return m_fixedSpacingX *
           static_cast<float>(m_forceUseAmountOfColumns ? m_numberOfColumns : std::min(children, m_numberOfColumns));
}

int LayoutGrid::GetNumberOfRows() const
{
    // No columns count as one, which avoids a division by zero and agrees with
    // `RepositionChildren`, where each child then ends its row.
    const int columns = std::max(1, m_numberOfColumns);
    // Rounds up: 7 children in 3 columns give (7 + 2) / 3 = 3 rows.
    return (static_cast<int>(GetObject().GetChildCount()) + columns - 1) / columns;
}

Vector2 LayoutGrid::GetSize() const
{
    if (m_useFixedSpacing)
        return {m_fixedSpacingX * static_cast<float>(m_numberOfColumns),
                m_fixedSpacingY * static_cast<float>(GetNumberOfRows())};
    return LargestChildSize();
}

Bounds LayoutGrid::GetBounds() const
{
    const Vector3 half(GetSize() * 0.5f, 0);
    return {-half, half};
}

void LayoutGrid::ClearChildren()
{
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i)
        GetObject().GetChild(i).DestroyAtEndOfFrame();
}

void LayoutGrid::ClearChildrenImmediate()
{
    // The children move up as each one goes, so the next to destroy is again the first.
    while (GetObject().GetChildCount() > 0)
        GetObject().GetChild(0).Destroy();
}
