#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class BoxCollider;
class ClickableItem;
class Sprite;
class TabBar;
class TextMesh;

// Leads to its page of the menus. Chosen, it lifts its icon and shows its title.
class TabBarButton : public Component {
public:
    void SetUp(int page, float width, float paddingLeft);
    void Select(float selectedPadding);
    void DeSelect();
    // `addition` is how far it moves to the right, to make room for the wider button.
    void Reposition(float addition, float duration);
    float GetOriginalPosition() const { return m_originalPos; }
    // Lifts the icon also while another tab is chosen, for a sign below it.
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
    float m_lift = 20;
    float m_selectScale = 1.1f;
    float m_startScale = 1;
    float m_duration = 0.3f;
    Color m_restColor; // of the icon
    Color m_selectedColor;
    float m_height = 110;
    float m_originalWidth = 0;
    float m_originalPos = 0;
    float m_restLift = 0;
    bool m_isSelected = false;
    PUBLISH(TabBarButton, Component, m_uiItem, m_tabBar, m_boxCollider, m_icon, m_title, m_lift, m_selectScale,
            m_startScale, m_duration, m_restColor, m_selectedColor, m_height)
};
