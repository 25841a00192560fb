#include "helpcentre/ArticleToggleElement.h"

#include "helpcentre/ZelCenter.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::ArticleToggleElement)

namespace ZelCenterTool {

void ArticleToggleElement::OnWake()
{
    _button->OnClick.Add(this, &ArticleToggleElement::ToggleBody);
    ShowBody();
}

void ArticleToggleElement::SetBodyText(const std::string& text)
{
    _articleBodyText->SetText(std::string_view(text).substr(0, text.find_last_not_of("\r\n") + 1));
}

float ArticleToggleElement::GetHeight() const
{
    const float head = TextElement::GetHeight();
    return _isActive ? head + _articleBodyText->GetEstimatedBounds().Height() + _padding : head;
}

void ArticleToggleElement::ToggleBody()
{
    _isActive = !_isActive;
    ZelCenter::TriggerEvent("Article_" + GetText(),
                            _isActive ? ZelCenterEventType::ToggleOn : ZelCenterEventType::ToggleOff);
    ShowBody();
    OnToggle();
}

void ArticleToggleElement::ShowBody()
{
    _articleBodyText->GetObject().SetActive(_isActive);
    _background->GetObject().SetActive(_isActive);
    _background->SetDimensions({_background->GetDimensions().x, GetHeight()});
    _actionIcon->GetTransform().SetLocalEulerAngles({0, 0, _isActive ? 90.0f : 180.0f});
}

} // namespace ZelCenterTool
