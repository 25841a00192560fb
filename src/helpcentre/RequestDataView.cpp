/*
 * Leads the player from entering an address, through a pending request, to a copy that is ready.
 * Sending checks the address, queues the request and shows it as pending; a successful answer then
 * goes through `OnDataRequestStatusResponse`, which picks the display by the backend's state.
 * Whether the send button is active also serves as a flag: while it is inactive, typing doesn't
 * change the status text.
 */
#include "helpcentre/RequestDataView.h"

#include "helpcentre/InputTextElement.h"
#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenter.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/World.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "ui/input/TextInputTW.h"

#include <filesystem>

REGISTER_COMPONENT(ZelCenterTool::RequestDataView)

namespace ZelCenterTool {

using Localisation::GetString;
using OstrelConnector::DataRequestState;

void RequestDataView::OnWake()
{
    AbstractDataManagementView::OnWake();
    _sendEmailButton->OnClick.Add(this, &RequestDataView::OnSendEmailButtonClick);
    // Updates the hint with every change of the text, so that it follows what is typed.
    _emailInput->InputField().OnTextChange.Add(this, [this](TextInputTW&) { OnInputFieldChanged(); });
}

void RequestDataView::Open()
{
    AbstractDataManagementView::Open();
    ZelCenter::TriggerEvent("request_data_view");
}

void RequestDataView::OnEnable()
{
    _emailInput->SetText(""); // the address from the last time may be another player's
    AbstractDataManagementView::OnEnable();
}

void RequestDataView::ShowDefault()
{
    _description->SetText(GetString("request_data_description"));
    // The button must be active before the next call, which would otherwise return without setting
    // the status.
    _sendEmailButton->GetObject().SetActive(true);
    OnInputFieldChanged();
}

void RequestDataView::OnInputFieldChanged()
{
    if (!_sendEmailButton->GetObject().IsActiveSelf()) return; // the status is about a request that was sent
    // An empty or incomplete address only brings a calm prompt here. The error appears once the
    // player presses the button.
    const bool isValid = StringExtension::IsValidEmail(_emailInput->GetText());
    ShowStatus(GetString(isValid ? "press_ok" : "enter_your_email"), _calm);
}

void RequestDataView::OnSendEmailButtonClick()
{
    // The address is checked again on the click, because an invalid one doesn't disable the
    // button.
    const std::string email = _emailInput->GetText();
    if (!StringExtension::IsValidEmail(email)) {
        ZelCenter::TriggerEvent("request_data_invalid_ok_button");
        return ShowStatus(GetString("invalid_email"), _error);
    }
    ZelCenter::TriggerEvent("request_data_ok_button");
    // The answer may come when the view no longer exists, so the reference is tested before use.
    _privacyManager->RequestDataDump(email, [view = Ref<RequestDataView>(this)](const PrivacyResponseModel& answer) {
        if (!view) return;
        if (answer.Success()) return view->OnDataRequestStatusResponse(answer);
        // Makes the button active again, so that the player can retry. The error follows it,
        // because `ShowDefault` sets a status of its own.
        view->ShowDefault();
        view->ShowStatus(GetString("request_failed"), view->_error);
    });
    ShowPending();
}

void RequestDataView::ShowPending()
{
    _sendEmailButton->GetObject().SetActive(false);
    _description->SetText(GetString("request_data_pending_description"));
    ShowProgress(GetString("your_request_is_pending_status"), "icon_clock", _warning);
}

void RequestDataView::OnDataRequestStatusResponse(const PrivacyResponseModel& answer)
{
    // A failure, or an answer that says nothing about a copy, leaves the display as it is.
    if (!answer.Success() || !answer.HasDataDumpStatus()) return;
    const OstrelConnector::DataDumpRequestStatus& status = answer.DataDumpStatus();
    // Leaves the field alone while the player types in it.
    if (!_emailInput->InputField().IsFocus()) _emailInput->SetText(status.email.value_or(""));
    switch (status.GetState()) {
    case DataRequestState::Pending:
        return ShowPending();
    case DataRequestState::Ready:
        // While a copy is ready, no other can be requested here. The password goes into the status
        // text, and a missing one is filled in as empty text.
        _sendEmailButton->GetObject().SetActive(false);
        _description->SetText(DescribeLocationOfCopy());
        return ShowProgress(FillText(GetString("data_ready_description_status"), {status.password.value_or("")}),
                            "icon_lock", _calm);
    // With no request, or with a copy that has expired, the player can ask for a new one.
    case DataRequestState::None:
    case DataRequestState::Expired:
        return ShowDefault();
    }
}

// The backend within the game sends no e-mails, but writes them into a folder, which the text then names.
std::string RequestDataView::DescribeLocationOfCopy()
{
    const World& world = World::Current();
    if (!world.Options().serverAddress.empty()) return GetString("request_data_ready_description");
    const std::filesystem::path outbox = world.DataFolder() / OstrelConnector::DataDumpRequestStatus::Outbox;
    // A relative data folder is resolved against the current directory, so that the text names a
    // full path.
    return FillText(GetString("request_data_ready_here_description"), {std::filesystem::absolute(outbox).string()});
}

} // namespace ZelCenterTool
