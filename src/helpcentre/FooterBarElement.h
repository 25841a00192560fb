#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

class SceneObject;
class TextMesh;

namespace ZelCenterTool {

// The bar at the bottom of the help centre, with links to the developers: an e-mail, and pages on the web. It is hidden
// if the settings have no address for any of them.
class FooterBarElement : public BaseElement {
public:
    // Adapts the bar to the addresses in the settings.
    void Refresh();
    float GetHeight() const override;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<TextMesh> _titleText;
    Ref<TextMesh> _bodyText;
    Ref<Transform> _ground;                 // the background, whose origin is at its upper edge
    std::vector<Ref<SceneObject>> _letters; // what is shown only if the support has an e-mail address
    float _heightWithoutLetters = 118;      // the bar's height while `_letters` is hidden
    bool m_hasSupportEmail = true;
    PUBLISH(FooterBarElement, BaseElement, _titleText, _bodyText, _ground, _letters, _heightWithoutLetters)
};

} // namespace ZelCenterTool
