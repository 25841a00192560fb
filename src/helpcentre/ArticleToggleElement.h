#pragma once

#include "helpcentre/ButtonElement.h"

class SlicedSprite;

namespace ZelCenterTool {

// An article, which unfolds below its title.
class ArticleToggleElement : public ButtonElement {
public:
    // Its height is another one now.
    Event<> OnToggle;

    void SetBodyText(const std::string& text);
    void ToggleBody();
    void HideBody();
    bool IsActive() const { return _isActive; }
    float GetHeight() const override;

protected:
    void OnWake() override;

private:
    void ShowBody(bool isActive);

    Ref<SceneObject> _actionIcon; // points down while it is open
    Ref<TextMesh> _articleBodyText;
    Ref<SlicedSprite> _background; // behind head and body
    float _padding = 49;           // above and below the body together
    bool _isActive = false;
    PUBLISH(ArticleToggleElement, ButtonElement, _actionIcon, _articleBodyText, _background, _padding)
};

} // namespace ZelCenterTool
