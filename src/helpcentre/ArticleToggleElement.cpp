#include "helpcentre/ArticleToggleElement.h"

#include "helpcentre/ZelCenter.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::ArticleToggleElement)

namespace ZelCenterTool {

void ArticleToggleElement::OnWake() { OnClick().Add(this, &ArticleToggleElement::ToggleBody); }

void ArticleToggleElement::SetBodyText(const std::string& text)
{
    _articleBodyText->SetText(std::string_view(text).substr(0, text.find_last_not_of("\r\n") + 1));
}

float ArticleToggleElement::GetHeight() const
{
    const float head = ButtonElement::GetHeight();
    return _isActive ? head + _articleBodyText->GetEstimatedBounds().Height() + _padding : head;
}

void ArticleToggleElement::ToggleBody()
{
    ShowBody(!_isActive);
    ZelCenter::TriggerEvent("Article_" + GetText(),
                            _isActive ? ZelCenterEventType::ToggleOn : ZelCenterEventType::ToggleOff);
}

void ArticleToggleElement::HideBody()
{
    if (_isActive) ShowBody(false);
}

void ArticleToggleElement::ShowBody(bool isActive)
{
    _isActive = isActive;
    _articleBodyText->GetObject().SetActive(isActive);
    _background->GetObject().SetActive(isActive);
    _background->SetDimensions({_background->GetDimensions().x, GetHeight()});
    _actionIcon->GetTransform().SetLocalEulerAngles({0, 0, isActive ? 90.0f : 180.0f});
    OnToggle();
}

} // namespace ZelCenterTool
