#pragma once

#include "platform/json/Record.h"
#include "ui/layout/LayoutController.h"

// Places its children in a row or column, by the size of what they show: for the content of a list.
//
//     {"type": "ScrollLayout", "m_layoutDirection": "Down", "m_padding": 12}
class ScrollLayout : public LayoutController {
public:
    enum class LayoutDirection { Left = 0, Right = 1, Up = 2, Down = 3 };

    // Children that are switched off take up nothing but their padding.
    void RepositionChildren() override;
    // The size of the largest child.
    Vector2 GetSize() const override { return LargestChildSize(); }
    Bounds GetBounds() const override { return {}; }

private:
    LayoutDirection m_layoutDirection = LayoutDirection::Left;
    int m_padding = 0;
    // Across the direction, aligns the children's origins rather than what they show.
    bool m_ignorePositionOffset = false;
    bool m_ignoreZLed = false; // children keep their z
    bool m_useYOnly = false;   // children keep their x and z
    PUBLISH(ScrollLayout, LayoutController, m_layoutDirection, m_padding, m_ignorePositionOffset, m_ignoreZLed,
            m_useYOnly)
};
ENUMERATORS(ScrollLayout::LayoutDirection, Left, Right, Up, Down)
