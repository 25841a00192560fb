#include "menus/PageSpacing.h"

#include "menus/MenuScroller.h"
#include "platform/drawing/Camera.h"

REGISTER_COMPONENT(PageSpacing)

void PageSpacing::Fit()
{
    // How far the middle of a page is from the middle of the screen when the page's edge comes into view.
    const float distanceWhenVisible = (Camera::Main()->GetExtents().Width() + m_pager->GetPageWidth()) / 2;
    // A page becomes active at `ActiveWithin` times the distance between two pages, which is width plus margin.
    m_pager->SetPageMargin(distanceWhenVisible / MenuScroller::ActiveWithin - m_pager->GetPageWidth());
}
