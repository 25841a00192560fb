/*
 * Unfolds and folds an article's body below its title. A tap leads to `ToggleBody`, which also
 * reports the new state as an event, while `HideBody` folds without a report. Both go through
 * `SetBodyActive`, which keeps the flag, body, panel and arrow in step and raises `OnToggle` last,
 * when `GetHeight` already gives the new height.
 */
#include "helpcentre/ArticleToggleElement.h"

#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::ArticleToggleElement)

namespace ZelCenterTool {

void ArticleToggleElement::OnWake()
{
    ButtonElement::OnWake();
    OnClick().Add(this, &ArticleToggleElement::ToggleBody);
}

void ArticleToggleElement::ApplyTheme(const ZelCenterTheme& theme)
{
    _textField->SetSize(theme.ButtonFontSize);
    SetColors(theme.ArticleForegroundColor, theme.ArticleBackgroundColor);
}

void ArticleToggleElement::SetBodyText(const std::string& text)
{
    // "Hi\n\n" gives 1 + 1 = 2, which keeps "Hi". If there are only line breaks, or no text, the
    // search gives `npos`, and adding 1 wraps it to 0: the body is empty.
    const size_t lengthWithoutLastBreaks = text.find_last_not_of("\r\n") + 1;
    _articleBodyText->SetText(text.substr(0, lengthWithoutLastBreaks));
}

float ArticleToggleElement::GetHeight() const
{
    const float head = ButtonElement::GetHeight();
    return _isBodyShown ? head + _articleBodyText->GetTextHeight() + _padding : head;
}

void ArticleToggleElement::ToggleBody()
{
    SetBodyActive(!_isBodyShown);
    ZelCenter::TriggerEvent("Article_" + GetText(),
                            _isBodyShown ? ZelCenterEventType::ToggleOn : ZelCenterEventType::ToggleOff);
}

void ArticleToggleElement::HideBody()
{
    if (_isBodyShown) SetBodyActive(false);
}

void ArticleToggleElement::SetBodyActive(bool isActive)
{
    // Must come first, because `GetHeight` reads it for the panel's size below.
    _isBodyShown = isActive;
    _articleBodyText->GetObject().SetActive(isActive);
    _panel->GetObject().SetActive(isActive);
    _panel->SetDimensions({_panel->GetDimensions().x, GetHeight()});
    // The arrow points down while the body is shown, and right otherwise.
    _actionIcon->GetTransform().SetLocalEulerAngles({0, 0, isActive ? 90.0f : 180.0f});
    OnToggle();
}

} // namespace ZelCenterTool
