/*
 * Colours an element's backgrounds from the theme when it wakes. `ApplyTheme` is virtual, so a
 * subclass's own choice of colours is used instead.
 */
#include "helpcentre/BaseElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Renderer.h"

REGISTER_COMPONENT(ZelCenterTool::BaseElement)

namespace ZelCenterTool {

void BaseElement::OnWake() { ApplyTheme(ZelCenterSettings::Instance().theme); }

void BaseElement::ApplyTheme(const ZelCenterTheme& theme) { SetBackgroundColor(theme.GenericElementBackgroundColor); }

void BaseElement::SetBackgroundColor(Color color)
{
    for (const Ref<Renderer>& background : _background)
        background->SetColor(color);
}

void BaseElement::Tint(Renderer& picture, Color color)
{
    // White leaves the picture as it is. A channel of 0.8 tinted with 0.5 becomes 0.4, and a
    // second call would make it 0.2.
    const Color before = picture.GetColor();
    picture.SetColor({before.r * color.r, before.g * color.g, before.b * color.b, before.a * color.a});
}

} // namespace ZelCenterTool
