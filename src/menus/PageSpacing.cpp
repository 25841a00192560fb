#include "menus/PageSpacing.h"

#include "menus/MenuScroller.h"
#include "platform/drawing/Camera.h"

REGISTER_COMPONENT(PageSpacing)

void PageSpacing::Fit()
{
    const float untilSeen = (Camera::Main()->GetExtents().Width() + m_pager->GetPageWidth()) / 2;
    m_pager->SetPageMargin(untilSeen / MenuScroller::InSight - m_pager->GetPageWidth());
}
