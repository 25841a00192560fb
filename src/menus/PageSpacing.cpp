#include "menus/PageSpacing.h"

#include "menus/MenuScroller.h"
#include "platform/drawing/Camera.h"

REGISTER_COMPONENT(PageSpacing)

void PageSpacing::Fit()
{
    const float distanceWhenVisible = (Camera::Main()->GetExtents().Width() + m_pager->GetPageWidth()) / 2;
    m_pager->SetPageMargin(distanceWhenVisible / MenuScroller::ActiveWithin - m_pager->GetPageWidth());
}
