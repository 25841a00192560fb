#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

class SceneObject;
class TextMesh;

namespace ZelCenterTool {

// Links to the developers: an e-mail, and pages on the web. Hidden if none of them is set.
class FooterBarElement : public BaseElement {
public:
    void Refresh();
    float GetHeight() const override;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<TextMesh> _titleText;
    Ref<TextMesh> _bodyText;
    Ref<Transform> _ground; // hangs from the foot's upper edge
    std::vector<Ref<SceneObject>> _letters;
    float _heightWithoutLetters = 118;
    bool _takesLetters = true;
    PUBLISH(FooterBarElement, BaseElement, _titleText, _bodyText, _ground, _letters, _heightWithoutLetters)
};

} // namespace ZelCenterTool
