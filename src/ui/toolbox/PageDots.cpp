/*
 * Builds one dot sprite per page and keeps the dot of the active page in its own colour. A new
 * page count rebuilds the row, while a new active page only recolours it.
 */
#include "ui/toolbox/PageDots.h"

#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "ui/layout/FixedLayout.h"

REGISTER_COMPONENT(PageDots)

void PageDots::SetPageCount(int count)
{
    m_pageCount = count;
    UpdateDots();
}

void PageDots::SetActivePage(int page)
{
    if (m_activePage == page) return;
    m_activePage = page;
    UpdateActivePage();
}

void PageDots::UpdateDots()
{
    SceneObject& row = m_fixedLayout->GetObject();
    dotList.clear();
    // Relies on Destroy lowering the child count at once; otherwise this loop would not end.
    while (row.GetChildCount() > 0)
        row.GetChild(0).Destroy();
    for (int i = 0; i < m_pageCount; ++i)
        dotList.push_back(
            SceneObject::Instantiate(*m_dotTemplate, &row).GetComponentInChildren<Sprite>(IncludeInactive));
    m_fixedLayout->SetNumberOfColumns(m_pageCount);
    // New dots need colouring even if the active page is unchanged.
    UpdateActivePage();
}

void PageDots::UpdateActivePage()
{
    for (size_t i = 0; i < dotList.size(); ++i)
        dotList[i]->SetColor(static_cast<int>(i) == m_activePage ? m_activePageColor : m_inactivePageColor);
}
