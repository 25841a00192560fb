/*
 * Adjusts the menus' bars once, when the object wakes, and leaves them alone on devices that
 * `IsNotchedDevice` doesn't recognise.
 */
#include "ui/toolbox/IphoneXTopBarsScaling.h"

#include "platform/drawing/CameraAnchor.h"
#include "platform/drawing/SlicedSprite.h"
#include "ui/toolbox/IphoneXAnchorPaddig.h"

REGISTER_COMPONENT(IphoneXTopBarsScaling)

void IphoneXTopBarsScaling::OnWake()
{
    if (!IphoneXAnchorPaddig::IsNotchedDevice()) return;
    const auto top = static_cast<float>(m_topBarPadding);
    const auto bottom = static_cast<float>(m_bottomBarPadding);
    m_topBarAnchor->SetOffset({0, m_topBarAnchor->GetOffset().y - top});
    // The height grows by as much as the bar moves down: with 72, from 128 to 200.
    m_topbarBackground->SetDimensions(m_topbarBackground->GetDimensions() + Vector2(0, top));
    // The backgrounds at the bottom become as wide as the one at the top.
    for (const Ref<SlicedSprite>& background : {m_bottombarBackground, m_selectionBackground})
        background->SetDimensions({m_topbarBackground->GetDimensions().x, background->GetDimensions().y + bottom});
    // These offsets are replaced, not added to, so a value from the template is lost.
    for (const Ref<CameraAnchor>& anchor : m_bottomBarAnchors)
        anchor->SetOffset({0, bottom});
}
