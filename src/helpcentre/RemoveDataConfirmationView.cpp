/*
 * Shows the question and reports the choice through one of two callbacks. `Open` stores both, and
 * each button ends in `CloseAndCall`, which clears them, so that a second click does nothing until
 * the view is opened again.
 */
#include "helpcentre/RemoveDataConfirmationView.h"

#include "helpcentre/ZelCenter.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ZelCenterTool::RemoveDataConfirmationView)

namespace ZelCenterTool {

void RemoveDataConfirmationView::OnWake()
{
    _confirmButton->OnClick.Add(this, [this] { CloseAndCall("remove_data_confirmation_button", _confirmCallback); });
    _cancelButton->OnClick.Add(this, [this] { CloseAndCall("remove_data_cancel_button", _cancelCallback); });
    _closeViewButton->OnClick.Add(this, &RemoveDataConfirmationView::Close);
}

void RemoveDataConfirmationView::Open(std::function<void()> confirmCallback, std::function<void()> cancelCallback)
{
    _confirmCallback = std::move(confirmCallback);
    _cancelCallback = std::move(cancelCallback);
    SceneObjectExtensions::CustomActivate(GetObject(), true);
    ZelCenter::TriggerEvent("remove_data_confirmation_view");
}

void RemoveDataConfirmationView::Close() { CloseAndCall("remove_data_close_button", _cancelCallback); }

// Takes the callback by value, because it clears the members that the callers pass. A reference
// would be empty by the time of the call. As the members are cleared first, a callback may also
// open the view again without losing its new callbacks.
void RemoveDataConfirmationView::CloseAndCall(std::string_view element, std::function<void()> callback)
{
    if (!callback) return; // the player has already chosen
    _confirmCallback = _cancelCallback = nullptr;
    ZelCenter::TriggerEvent(element);
    SceneObjectExtensions::CustomActivate(GetObject(), false);
    callback();
}

} // namespace ZelCenterTool
