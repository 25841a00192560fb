#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class FixedLayout;
class Sprite;

// A row of dots, one for each page. The dot of the shown page has another colour.
class PageDots : public Component {
public:
    int GetPageCount() const { return m_pageCount; }
    void SetPageCount(int count);
    void SetActivePage(int page);
    void UpdateDots();       // makes all dots anew
    void UpdateActivePage(); // only colours the dots

private:
    Color m_activePageColor;
    Color m_inactivePageColor;
    Ref<SceneObject> m_dotTemplate; // with a sprite
    Ref<FixedLayout> m_fixedLayout; // on the object that holds the dots
    int m_pageCount = 0;
    int m_activePage = -1; // negative: none
    std::vector<Ref<Sprite>> dotList;
    PUBLISH(PageDots, Component, m_activePageColor, m_inactivePageColor, m_dotTemplate, m_fixedLayout)
};
