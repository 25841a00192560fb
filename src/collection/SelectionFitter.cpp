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
    m_authoredPanel = m_panel->GetDimensions().y;
    m_authoredList = m_mask->GetDimensions().y;
}

void SelectionFitter::Fit()
{
    const Camera& camera = *Camera::Main();
    const float more = std::max(0.0f, camera.GetExtents().Height() - camera.GetNativeSize().y);
    m_upper->SetLocalPosition({0, more / 2, 0});
    m_lower->SetLocalPosition({0, -more / 2, 0});
    m_panel->SetDimensions({m_panel->GetDimensions().x, m_authoredPanel + more});
    const float list = m_authoredList + more;
    m_mask->SetDimensions({m_mask->GetDimensions().x, list});
    m_area->SetSize({m_mask->GetDimensions().x, list, 0});
    m_area->SetCenter({0, -list / 2, 0});
    m_list->SetVisibleAreaLength(list);
    m_list->SetContentLength(std::max(list, m_list->GetContentLength()));
}
