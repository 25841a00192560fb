/*
 * Switches a tab between its two looks and keeps the place that `SetUp` gave it as the base for
 * later moves. `Select` and `DeSelect` both end in `Show`, which animates the icon and title,
 * while `Reposition` moves the whole button independently of that. Taps go to the tab bar, which
 * decides whether the page changes.
 */
#include "menus/TabBarButton.h"

#include "menus/TabBar.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(TabBarButton)

namespace {

constexpr float TitleShown = 1, TitleHidden = 0; // alpha

} // namespace

void TabBarButton::OnEnable() { m_uiItem->OnClick.Add(this, &TabBarButton::Click); }
void TabBarButton::OnDisable() { m_uiItem->OnClick.Remove(this, &TabBarButton::Click); }
void TabBarButton::Click() { m_tabBar->ShowTabFromTabClick(m_page); }

void TabBarButton::SetUp(int page, float width, float paddingLeft)
{
    m_page = page;
    m_originalWidth = width;
    // With a width of 170 and a margin of 55, the middle of page 2 is at 340 + 85 + 55 = 480.
    m_originalPos = static_cast<float>(page) * width + width * 0.5f + paddingLeft;
    m_boxCollider->SetSize({width, m_height, 0});
    GetTransform().SetLocalPosition({m_originalPos, m_height * 0.5f, 0});
}

void TabBarButton::Select(float selectedPadding)
{
    m_isSelected = true;
    Show(m_lift, m_selectScale, TitleShown, m_originalWidth + selectedPadding);
}

void TabBarButton::DeSelect()
{
    m_isSelected = false;
    Show(m_restLift, m_startScale, TitleHidden, m_originalWidth);
}

void TabBarButton::SetRestLift(float lift)
{
    m_restLift = lift;
    // A selected button keeps its present lift, and the new value takes effect at its next
    // `DeSelect`.
    if (!m_isSelected) DeSelect();
}

void TabBarButton::Show(float lift, float scale, float titleAlpha, float width)
{
    // Ends a change that is still running, which would otherwise pull the icon and title towards
    // the other look.
    KillTweens(m_icon->GetTransform());
    KillTweens(*m_title);
    MoveLocalTo(m_icon->GetTransform(), Axis::Y, lift, m_duration);
    ScaleTo(m_icon->GetTransform(), scale, m_duration);
    AlphaTo(*m_title, titleAlpha, m_duration);
    KillTweens(*m_icon);
    ColorTo(*m_icon, titleAlpha > 0 ? m_selectedColor : m_restColor, m_duration);
    m_boxCollider->SetSize({width, m_height, 0});
}

void TabBarButton::Reposition(float addition, float duration)
{
    KillTweens(GetTransform());
    MoveLocalTo(GetTransform(), Axis::X, m_originalPos + addition, duration, Ease::InOutSine);
}
