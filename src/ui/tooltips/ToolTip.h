#pragma once

#include "platform/json/Record.h"
#include "ui/tooltips/ToolTipBubble.h"

// The tooltip of the flat menus: it is above the thing that it explains, or below it near the upper edge, and always
// inside the screen.
class ToolTip : public ToolTipBubble {
public:
    enum class TitleColor { White = 0, Green = 1, Magenta = 2, Blue = 3, Yellow = 4 };

    // Returns the scene's tooltip, also while it is hidden; null if the scene has none.
    static ToolTip* Instance();

    // `centerPosition` and `size` are those of the thing to explain, in the world. `formatArgument` replaces the {0} in
    // the content. Does nothing if the tooltip is already open with that title, but recognises only titles that are
    // written in capitals.
    void ShowToolTip(Vector3 centerPosition, Vector3 size, std::string_view titleKey, std::string_view contentKey,
                     TitleColor titleColor, const std::optional<std::string>& formatArgument = {});

private:
    void SetTitleColor(TitleColor color);

    Color m_titleColorGreen;
    Color m_titleColorMagenta;
    Color m_titleColorBlue;
    Color m_titleColorYellow;
    PUBLISH(ToolTip, ToolTipBubble, m_titleColorGreen, m_titleColorMagenta, m_titleColorBlue, m_titleColorYellow)
};
ENUMERATORS(ToolTip::TitleColor, White, Green, Magenta, Blue, Yellow)
