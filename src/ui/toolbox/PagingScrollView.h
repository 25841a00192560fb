#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "ui/scrolling/RubberBand.h"
#include "ui/scrolling/TouchTrail.h"

#include <vector>

class ClickableItem;
class PageDots;

// A row of equally wide pages that a finger moves sideways. When the finger is lifted, the row moves on to the nearest
// page. Only visible pages exist; subscribers of `OnPageWillShow` fill them.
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
    // Also fills all pages again.
    void SetPageCount(int count);
    void UpdateMaxContentSize();
    float GetMaxContentSize() const { return m_maxContentSize; }
    // The index of the page that is nearest to the middle; -1 if there are no pages.
    int GetCurrentPage() const;

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnFingerDown();
    void FollowFinger();
    void OnFingerUp();
    void EndTouch();

    void UpdateVisiblePages();
    void SetupPage(int index);
    void RecyclePage(int index);
    SceneObject& GetNewPage();
    float StepToNearestPage(float x) const;

    float PagePosition(int index) const { return static_cast<float>(index) * (m_pageWidth + m_pageMargin); }
    int NearestPage(float x) const;
    float LastPosition() const; // the container's x while the last page is in the middle; never positive
    float GetPosition() const;  // the container's x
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
    std::vector<Ref<SceneObject>> m_activePageList; // by index; null for those out of sight
    bool m_touchActive = false;
    bool m_hasMoved = false; // during this touch, which is no tap then
    float m_touchStartPosition = 0;
    float m_childStartPosition = 0; // of the container when the touch began, without the resistance at the ends
    TouchTrail m_touchBuffer;
    float m_scrollVelocity = 0;
    RubberBand m_rubberBand;
    PUBLISH(PagingScrollView, Component, m_pageWidth, m_pageMargin, m_pageCount, m_pageTemplate, m_container,
            m_pageDots, backgroundUIItem)
};
