#pragma once

#include "platform/objects/Component.h"

#include <vector>

class CameraAnchor;
class SlicedSprite;

// On devices with a notch, moves the menus' bars away from it and from the rounded corners, and enlarges their
// backgrounds, which still reach the edges.
class IphoneXTopBarsScaling : public Component {
protected:
    void OnWake() override;

private:
    Ref<CameraAnchor> m_topBarAnchor;
    std::vector<Ref<CameraAnchor>> m_bottomBarAnchors;
    Ref<SlicedSprite> m_topbarBackground;
    Ref<SlicedSprite> m_bottombarBackground;
    Ref<SlicedSprite> m_selectionBackground;
    int m_topBarPadding = 72;
    int m_bottomBarPadding = 32;
    PUBLISH(IphoneXTopBarsScaling, Component, m_topBarAnchor, m_bottomBarAnchors, m_topbarBackground,
            m_bottombarBackground, m_selectionBackground, m_topBarPadding, m_bottomBarPadding)
};
