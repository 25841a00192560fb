#pragma once

#include "ui/tooltips/ToolTipBubble.h"

// The tooltip for things that a perspective camera shows, such as the cards of a pack. It is below its card; near the
// sides of the screen only the bubble is shifted, so that the arrow still points at the card.
class ToolTipPerspective : public ToolTipBubble {
public:
    // Returns the scene's tooltip, also while it is hidden; null if the scene has none.
    static ToolTipPerspective* Instance();

    // See `ToolTip::ShowToolTip`. `size` isn't used.
    void ShowToolTip(Vector3 centerPosition, Vector3 size, std::string_view titleKey, std::string_view contentKey,
                     Color titleColor, const std::optional<std::string>& formatArgument = {});

private:
    void KeepOnScreen();

    PUBLISH(ToolTipPerspective, ToolTipBubble)
};
