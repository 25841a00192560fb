#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "ui/scrolling/RubberBand.h"
#include "ui/scrolling/TouchTrail.h"

#include <vector>

class ClickableItem;
class PageDots;

// A row of equally wide pages that a finger moves sideways; let go, it glides to the nearest one. Only the pages in
// sight are there: `OnPageWillShow` fills them.
//
//     m_pages->OnPageWillShow.Add(this, &DailyRewards::FillPage);
//     m_pages->SetPageCount(7);
class PagingScrollView : public Component {
public:
    Event<SceneObject&, int> OnPageWillShow;

    float GetPageWidth() const { return m_pageWidth; }
    void SetPageWidth(float width);
    float GetPageMargin() const { return m_pageMargin; }
    void SetPageMargin(float margin);
    int GetPageCount() const { return m_pageCount; }
    // Fills all pages anew.
    void SetPageCount(int count);
    void UpdateMaxContentSize();
    float GetMaxContentSize() const { return m_maxContentSize; }
    // The nearest to the window; -1 without pages.
    int GetCurrentPage() const;

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void FingerDown();
    void FollowFinger();
    void FingerUp();
    void LetGo();

    void UpdateVisiblePages();
    void SetupPage(int index);
    void RecyclePage(int index);
    SceneObject& GetNewPage();
    float WayToNearestPage(float x) const;

    float PagePosition(int index) const { return static_cast<float>(index) * (m_pageWidth + m_pageMargin); }
    int NearestPage(float x) const;
    float LastPosition() const;
    float GetPosition() const;
    void MoveContainer(float x);
    float FingerPosition() const;

    float m_pageWidth = 600;
    float m_pageMargin = 10;
    int m_pageCount = 0;
    Ref<SceneObject> m_pageTemplate;
    Ref<SceneObject> m_container; // a child of this object
    Ref<PageDots> m_pageDots;
    Ref<ClickableItem> backgroundUIItem;

    float m_maxContentSize = 0; // from the first page to the last
    std::vector<Ref<SceneObject>> m_reusablePageCache;
    std::vector<Ref<SceneObject>> m_activePageList; // by page; empty where it is out of sight
    bool m_touchActive = false;
    bool m_hasMoved = false; // by the present touch, so that it is no click
    float m_touchStartPosition = 0;
    float m_childStartPosition = 0;
    TouchTrail m_touchBuffer;
    float m_scrollVelocity = 0;
    RubberBand m_rubberBand;
    PUBLISH(PagingScrollView, Component, m_pageWidth, m_pageMargin, m_pageCount, m_pageTemplate, m_container,
            m_pageDots, backgroundUIItem)
};
