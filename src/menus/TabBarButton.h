#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class BoxCollider;
class ClickableItem;
class Sprite;
class TabBar;
class TextMesh;

// A button of the tab bar, which opens a page of the menus. While that page is the current one, the icon is lifted and
// the title is shown.
class TabBarButton : public Component {
public:
    // `paddingLeft`: free space between the edge of the screen and the first button.
    void SetUp(int page, float width, float paddingLeft);
    // `selectedPadding`: by how much the button is wider while it is selected.
    void Select(float selectedPadding);
    void DeSelect();
    // `addition` is how far the button moves to the right, to make room for the wider one.
    void Reposition(float addition, float duration);
    float GetOriginalPosition() const { return m_originalPos; }
    // How far the icon is lifted while another tab is chosen, to make room for a badge below the icon.
    void SetRestLift(float lift);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Click();
    void Show(float lift, float scale, float titleAlpha, float width);

    Ref<ClickableItem> m_uiItem;
    Ref<TabBar> m_tabBar;
    Ref<BoxCollider> m_boxCollider;
    Ref<Sprite> m_icon;
    Ref<TextMesh> m_title;
    int m_page = 0;
    float m_lift = 20;          // of the icon while the button is selected
    float m_selectScale = 1.1f; // of the icon while the button is selected
    float m_startScale = 1;     // of the icon otherwise
    float m_duration = 0.3f;    // of the change, in seconds
    Color m_restColor;          // of the icon while another tab is chosen
    Color m_selectedColor;
    float m_height = 110;
    float m_originalWidth = 0;
    float m_originalPos = 0; // x of the middle, while neither this button nor one to its left is wider
    float m_restLift = 0;    // see `SetRestLift`
    bool m_isSelected = false;
    PUBLISH(TabBarButton, Component, m_uiItem, m_tabBar, m_boxCollider, m_icon, m_title, m_lift, m_selectScale,
            m_startScale, m_duration, m_restColor, m_selectedColor, m_height)
};
