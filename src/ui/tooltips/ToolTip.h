#pragma once

#include "platform/json/Record.h"
#include "ui/tooltips/ToolTipBubble.h"

// The tooltip of the flat menus: stands above what it tells about, or below it near the upper edge, and keeps inside
// the screen.
class ToolTip : public ToolTipBubble {
public:
    enum class TitleColor { White = 0, Green = 1, Magenta = 2, Blue = 3, Yellow = 4 };

    // The scene's, hidden or not; null if it has none.
    static ToolTip* Instance();

    // The centre and size, in the world, of what was tapped. The texts by their keys; the argument fills the {0} of the
    // content.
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
