#pragma once

#include "helpcentre/TextElement.h"

namespace ZelCenterTool {

// The name of a page, in capitals.
class TitleElement : public TextElement {
public:
    void SetText(const std::string& text) override;

protected:
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    PUBLISH(TitleElement, TextElement)
};

} // namespace ZelCenterTool
