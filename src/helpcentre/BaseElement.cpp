#include "helpcentre/BaseElement.h"

#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Renderer.h"

REGISTER_COMPONENT(ZelCenterTool::BaseElement)

namespace ZelCenterTool {

void BaseElement::OnWake() { ApplyTheme(ZelCenterSettings::Instance().theme); }

void BaseElement::ApplyTheme(const ZelCenterTheme& theme) { SetBackgroundColor(theme.GenericElementBackgroundColor); }

void BaseElement::SetBackgroundColor(Color color)
{
    for (const Ref<Renderer>& part : _background)
        part->SetColor(color);
}

void BaseElement::Tint(Renderer& picture, Color color)
{
    const Color own = picture.GetColor();
    picture.SetColor({own.r * color.r, own.g * color.g, own.b * color.b, own.a * color.a});
}

} // namespace ZelCenterTool
