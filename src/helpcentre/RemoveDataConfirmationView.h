#pragma once

#include "platform/objects/Component.h"

#include <functional>
#include <string_view>

class ClickableItem;

namespace ZelCenterTool {

// Asks whether all of the player's data should really be removed.
class RemoveDataConfirmationView : public Component {
public:
    // Calls one of the callbacks once the player has chosen. To close the view is to cancel.
    void Open(std::function<void()> confirmCallback, std::function<void()> cancelCallback);
    void Close();

protected:
    void OnWake() override;

private:
    // Hides the view. `element` is the button that interaction events name.
    void CloseAndCall(std::string_view element, std::function<void()> callback);

    Ref<ClickableItem> _confirmButton;
    Ref<ClickableItem> _cancelButton;
    Ref<ClickableItem> _closeViewButton;
    std::function<void()> _confirmCallback;
    std::function<void()> _cancelCallback;
    PUBLISH(RemoveDataConfirmationView, Component, _confirmButton, _cancelButton, _closeViewButton)
};

} // namespace ZelCenterTool
