/*
 * Gives the height that the camera shows beyond its native size to the panel and its list, and
 * moves the upper and lower groups apart to match. `OnWake` keeps the authored heights, from which
 * `Fit` starts each time, so repeated calls don't add up.
 */
#include "collection/SelectionFitter.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/objects/Transform.h"
#include "platform/touch/BoxCollider.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <algorithm>

REGISTER_COMPONENT(SelectionFitter)

void SelectionFitter::OnWake()
{
    m_authoredPanelHeight = m_panel->GetDimensions().y;
    m_authoredListHeight = m_mask->GetDimensions().y;
}

void SelectionFitter::Fit()
{
    const Camera& camera = *Camera::Main();
    // With a view 12 high and a native height of 10, the groups move by 1 each and the panel grows
    // by 2. A lower view gives 0.
    const float extraHeight = std::max(0.0f, camera.GetExtents().Height() - camera.GetNativeSize().y);
    m_upper->SetLocalPosition({0, extraHeight / 2, 0});
    m_lower->SetLocalPosition({0, -extraHeight / 2, 0});
    m_panel->SetDimensions({m_panel->GetDimensions().x, m_authoredPanelHeight + extraHeight});
    const float listHeight = m_authoredListHeight + extraHeight;
    m_mask->SetDimensions({m_mask->GetDimensions().x, listHeight});
    m_area->SetSize({m_mask->GetDimensions().x, listHeight, 0});
    m_area->SetCenter({0, -listHeight / 2, 0}); // the origin stays at the list's upper edge
    m_list->SetVisibleAreaLength(listHeight);
    m_list->SetContentLength(std::max(listHeight, m_list->GetContentLength()));
}
