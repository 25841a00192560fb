#pragma once

#include "helpcentre/TextElement.h"
#include "platform/objects/Event.h"

class ClickableItem;
class SlicedSprite;

namespace ZelCenterTool {

// An article, which unfolds below its title.
class ArticleToggleElement : public TextElement {
public:
    // By the player; its height is another one now.
    Event<> OnToggle;

    void SetBodyText(const std::string& text);
    bool IsActive() const { return _isActive; }
    float GetHeight() const override;

protected:
    void OnWake() override;

private:
    void ToggleBody();
    void ShowBody();

    Ref<ClickableItem> _button;
    Ref<SceneObject> _actionIcon; // points down while it is open
    Ref<TextMesh> _articleBodyText;
    Ref<SlicedSprite> _background; // behind head and body
    float _padding = 49;           // above and below the body together
    bool _isActive = false;
    PUBLISH(ArticleToggleElement, TextElement, _button, _actionIcon, _articleBodyText, _background, _padding)
};

} // namespace ZelCenterTool
