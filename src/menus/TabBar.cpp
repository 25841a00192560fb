/*
 * Lays out the tabs across the screen and keeps the selected button, the places of the buttons and
 * the marker in step with the current page. `Layout` computes everything anew at the start and
 * whenever the screen changes its size. Other changes of the page go through `ShowTab`, which
 * `ChangeTab` calls once its checks have passed. Buttons need `SetUp` before they are selected or
 * moved, since these steps use the width and position stored there.
 */
#include "menus/TabBar.h"

#include "menus/MenuScroller.h"
#include "menus/TabBarButton.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"
#include "ui/navigation/NavigationManager.h"

#include <algorithm>

REGISTER_COMPONENT(TabBar)

void TabBar::OnStart()
{
    Singleton::OnStart();
    Screen::OnResized().Add(this, &TabBar::Layout);
    Layout();
}

void TabBar::Layout()
{
    const Rect view = Camera::ForLayer(GetObject().GetLayer())->GetExtents();
    m_realScreenWidth = view.right - view.left;
    const auto count = static_cast<float>(m_buttons.size());
    // The extra width of the selected tab is set aside before the rest is shared out. With 5
    // buttons, a padding of 40 and a view 640 wide, each gets 600 / 5 = 120 and the margin is 0.
    // In a view 1000 wide, the limit of 170 applies and the margin is (1000 - 850 - 40) / 2 = 55.
    const float width = std::min((m_realScreenWidth - m_selectedPadding) / count, m_maxButtonWidth);
    const float leftMargin = (m_realScreenWidth - count * width - m_selectedPadding) * 0.5f;
    for (size_t page = 0; page < m_buttons.size(); ++page) {
        m_buttons[page]->SetUp(static_cast<int>(page), width, leftMargin);
        m_buttons[page]->DeSelect();
    }
    m_currentTab = m_menuScroller->GetCurrentPage();
    TabBarButton& current = *m_buttons[static_cast<size_t>(m_currentTab)];
    auto& marker = *m_selectImage->GetComponent<SlicedSprite>();
    marker.SetDimensions({width + m_selectedPadding, marker.GetDimensions().y});
    current.Select(m_selectedPadding);
    RepositionButtons(m_currentTab, /*duration=*/0);
    MoveSelectionImage(m_currentTab, /*duration=*/0);
}

void TabBar::ShowTabFromTabClick(int page, bool animateView)
{
    if (!m_menuScroller->IsScolling() && page != m_currentTab) ChangeTab(page, animateView);
}

void TabBar::ChangeTab(int page, bool animateView)
{
    const ViewController* view = NavigationManager::Instance()->CurrentView();
    if (!m_menuScroller->IsInteractionEnabled() || (view && view->isPopup)) return;
    if (animateView && m_menuScroller->IsAnimating()) return; // `AnimateViews` would do nothing
    ShowTab(page, /*duration=*/m_animationSpeed);
    if (animateView) m_menuScroller->AnimateViews(page);
}

void TabBar::ShowTab(int page, float duration)
{
    // The old button is deselected first, so a call for the page that is already current still
    // ends with its button selected.
    m_buttons[static_cast<size_t>(m_currentTab)]->DeSelect();
    m_buttons[static_cast<size_t>(page)]->Select(m_selectedPadding);
    MoveSelectionImage(page, duration);
    RepositionButtons(page, duration);
    m_currentTab = page;
}

void TabBar::ScrollingStart() { m_tabBarSelectStart = m_selectImage->GetTransform().GetLocalPosition(); }

void TabBar::MoveSelectionImage(Vector3 motionDelta)
{
    // `motionDelta` counts from the start of the swipe, not from the last call, so repeated calls
    // don't add up.
    m_selectImage->GetTransform().SetLocalPosition(m_tabBarSelectStart + motionDelta);
}

// Moves the marker to where the page's button will come to rest.
void TabBar::MoveSelectionImage(int page, float duration)
{
    KillTweens(m_selectImage->GetTransform());
    // The wide button grows to the right: with a width of 120 and no margin, page 2 spans 240 to
    // 400, so its middle is 300 + 20.
    const float x = m_buttons[static_cast<size_t>(page)]->GetOriginalPosition() + m_selectedPadding * 0.5f;
    MoveLocalTo(m_selectImage->GetTransform(), Axis::X, x, duration);
}

void TabBar::RepositionButtons(int page, float duration)
{
    for (int button = 0; button < static_cast<int>(m_buttons.size()); ++button) {
        // The current page's button is wider, so its middle moves, too, but only half as far as the buttons after it.
        const float addition = button < page ? 0 : button == page ? m_selectedPadding * 0.5f : m_selectedPadding;
        m_buttons[static_cast<size_t>(button)]->Reposition(addition, duration);
    }
}

float TabBar::GetHeightOfBackground() const { return m_background->GetComponent<SlicedSprite>()->GetDimensions().y; }
