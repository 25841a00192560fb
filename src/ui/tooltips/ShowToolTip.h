#pragma once

#include "ui/tooltips/ToolTip.h"

// Opens the tooltip when its object is tapped. The object must have a `BoxCollider` and a `ClickableItem`.
//
//     {"type": "ShowToolTip", "m_titleKey": "tooltip.coins_title", "m_contentKey": "…", "m_titleColor": "Yellow"}
class ShowToolTip : public Component {
public:
    void SetContentText(std::string_view contentKey, const std::optional<std::string>& argument);

protected:
    void OnStart() override;

private:
    void Open();

    std::string m_titleKey;
    std::string m_contentKey;
    ToolTip::TitleColor m_titleColor = ToolTip::TitleColor::White;
    std::optional<std::string> m_formatArgument; // replaces the {0} in the content
    PUBLISH(ShowToolTip, Component, m_titleKey, m_contentKey, m_titleColor, m_formatArgument)
};
