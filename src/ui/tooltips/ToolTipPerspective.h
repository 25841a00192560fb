#pragma once

#include "ui/tooltips/ToolTipBubble.h"

// The tooltip of what a perspective camera shows, such as the cards of a pack. It hangs below them; at the sides of the
// screen only the bubble moves, so that the arrow still points at its card.
class ToolTipPerspective : public ToolTipBubble {
public:
    // The scene's, hidden or not; null if it has none.
    static ToolTipPerspective* Instance();

    // `size` is not needed here; see `ToolTip::ShowToolTip`.
    void ShowToolTip(Vector3 centerPosition, Vector3 size, std::string_view titleKey, std::string_view contentKey,
                     Color titleColor, const std::optional<std::string>& formatArgument = {});

private:
    void KeepOnScreen();

    PUBLISH(ToolTipPerspective, ToolTipBubble)
};
