#pragma once

#include "helpcentre/BaseElement.h"

class TextMesh;

namespace ZelCenterTool {

// The ways to the makers of the game. It is there if anybody reads letters.
class FooterBarElement : public BaseElement {
public:
    void Refresh();
    float GetHeight() const override;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    Ref<TextMesh> _bodyText;
    PUBLISH(FooterBarElement, BaseElement, _bodyText)
};

} // namespace ZelCenterTool
