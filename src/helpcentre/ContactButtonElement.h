#pragma once

#include "helpcentre/ButtonElement.h"

namespace ZelCenterTool {

// Begins a letter to the support, which says who writes, and from where.
class ContactButtonElement : public ButtonElement {
protected:
    void OnWake() override;
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    void OpenEmail();
    PUBLISH(ContactButtonElement, ButtonElement)
};

} // namespace ZelCenterTool
