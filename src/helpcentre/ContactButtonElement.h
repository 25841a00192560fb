#pragma once

#include "helpcentre/ButtonElement.h"

namespace ZelCenterTool {

// Opens an e-mail to the support, which already names the player and the device.
class ContactButtonElement : public ButtonElement {
protected:
    void OnWake() override;
    void ApplyTheme(const ZelCenterTheme& theme) override;

private:
    void OpenEmail();
    PUBLISH(ContactButtonElement, ButtonElement)
};

} // namespace ZelCenterTool
