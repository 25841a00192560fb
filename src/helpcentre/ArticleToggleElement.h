#pragma once

#include "helpcentre/ButtonElement.h"

class SlicedSprite;

namespace ZelCenterTool {

// An article, which unfolds below its title.
class ArticleToggleElement : public ButtonElement {
public:
    // The element's height has changed.
    Event<> OnToggle;

    void SetBodyText(const std::string& text);
    void ToggleBody();
    void HideBody();
    bool IsActive() const { return _isActive; }
    float GetHeight() const override;

protected:
    void OnWake() override;
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    void ShowBody(bool isActive);

    Ref<TextElement> _articleBodyText;
    Ref<SlicedSprite> _panel; // behind head and body
    float _padding = 49;      // above and below the body together
    bool _isActive = false;
    PUBLISH(ArticleToggleElement, ButtonElement, _articleBodyText, _panel, _padding)
};

} // namespace ZelCenterTool
