#pragma once

#include "platform/objects/Component.h"

#include <vector>

class ScrollableArea;

// When a finger stops scrolling the `ScrollableArea` on the same object, scrolls on until the item that is nearest to
// this object is at the start of the area.
class ScrollViewSnapper : public Component {
public:
    // Call this after the items have changed.
    void Refresh();
    Sequence ScrollToNearestItem(bool instant); // `instant`: without animation

protected:
    void OnWake() override;

private:
    void OnUp();
    void OnDown() { StopAllSequences(); }

    float m_lerpTime = 0; // seconds
    Ref<ScrollableArea> m_scrollView;
    std::vector<Ref<SceneObject>> m_scrollViewObjects;
    PUBLISH(ScrollViewSnapper, Component, m_lerpTime)
};
