#include "menus/BetweenBars.h"

#include "menus/TabBar.h"
#include "menus/TopBar.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/touch/BoxCollider.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

REGISTER_COMPONENT(BetweenBars)

void BetweenBars::Fit()
{
    const Rect view = Camera::Main()->GetExtents();
    // `m_head` is the height of the free space between the top bar and the list.
    const float top = view.top - TopBar::Instance()->GetHeightOfBackground() - m_head;
    const float height = top - view.bottom - TabBar::Instance()->GetHeightOfBackground();
    const Vector3 position = GetTransform().GetPosition();
    GetTransform().SetPosition({position.x, top, position.z});
    m_mask->SetDimensions({m_mask->GetDimensions().x, height});
    m_area->SetSize({m_mask->GetDimensions().x, height, 0});
    m_area->SetCenter({0, -height / 2, 0}); // it reaches down from the top of the list
    m_list->SetVisibleAreaLength(height);
}
