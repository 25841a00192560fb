#pragma once

#include "helpcentre/ButtonElement.h"

class SlicedSprite;

namespace ZelCenterTool {

// An article of the help desk. A tap on its title shows or hides the body below.
class ArticleToggleElement : public ButtonElement {
public:
    // Raised when the body is shown or hidden, which changes the element's height.
    Event<> OnToggle;

    void SetBodyText(const std::string& text);
    void ToggleBody();
    void HideBody();
    bool IsActive() const { return _isBodyShown; }
    float GetHeight() const override;

protected:
    void OnWake() override;
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    void SetBodyActive(bool isActive);

    Ref<TextElement> _articleBodyText;
    Ref<SlicedSprite> _panel; // the background of title and body
    float _padding = 49;      // the space above the body plus that below it
    bool _isBodyShown = false;
    PUBLISH(ArticleToggleElement, ButtonElement, _articleBodyText, _panel, _padding)
};

} // namespace ZelCenterTool
