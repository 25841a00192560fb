#pragma once

#include "platform/objects/Component.h"

#include <vector>

class CameraAnchor;
class SlicedSprite;

// Moves the menus' bars clear of a notch and the rounded corners, and lets their backgrounds reach the edges.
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
