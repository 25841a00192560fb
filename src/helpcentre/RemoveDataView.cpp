/*
 * Switches between two displays: one offers the removal, the other offers to cancel it. A click
 * changes the display at once, then sends the request and asks for the status. The answer sets
 * `m_isPending` and corrects the display if the backend disagrees.
 */
#include "helpcentre/RemoveDataView.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/RemoveDataConfirmationView.h"
#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::RemoveDataView)

namespace ZelCenterTool {

using Localisation::GetString;

void RemoveDataView::OnWake()
{
    AbstractDataManagementView::OnWake();
    _removeDataButton->OnClick.Add(this, &RemoveDataView::OnRemoveDataButtonClick);
    _cancelRemoveDataButton->OnClick.Add(this, &RemoveDataView::OnCancelRemoveDataButtonClick);
}

void RemoveDataView::Open()
{
    AbstractDataManagementView::Open();
    ZelCenter::TriggerEvent("remove_data_view");
}

void RemoveDataView::ShowDefault()
{
    ShowStatus(GetString("remove_data_cannot_be_undone_status"), _warning);
    _removeDataButton->GetObject().SetActive(true);
    _cancelRemoveDataButton->GetObject().SetActive(false);
}

void RemoveDataView::ShowPending()
{
    ShowProgress(GetString("data_removal_pending_status"), "icon_clock", _warning);
    _removeDataButton->GetObject().SetActive(false);
    _cancelRemoveDataButton->GetObject().SetActive(true);
}

void RemoveDataView::OnRemoveDataButtonClick()
{
    // Nothing is sent before the confirmation; cancelling only shows the default display again.
    _removeDataConfirmationView->Open([this] { OnRemovalConfirmed(); }, [this] { ShowDefault(); });
}

void RemoveDataView::OnRemovalConfirmed()
{
    // `m_isPending` stays as it was, since the backend hasn't confirmed anything yet. If the
    // status request then fails, the old value brings the remove button back.
    ShowPending();
    _privacyManager->RequestDataRemoval();
    GetLatestDataRequestStatus(); // is answered after the request above, and so takes account of it
}

void RemoveDataView::OnCancelRemoveDataButtonClick()
{
    ShowDefault();
    _privacyManager->CancelDataRemoval();
    GetLatestDataRequestStatus();
}

// If a request has failed, the view returns to the latest state that the backend has confirmed.
void RemoveDataView::OnDataRequestStatusResponse(const PrivacyResponseModel& answer)
{
    // A failed answer may hold no response, so its status must not be read. In a successful one, a
    // missing status or a state other than `Pending` means that no removal is under way.
    if (answer.Success())
        m_isPending = answer.HasDataRemovalStatus() &&
                      answer.DataRemovalStatus().GetState() == OstrelConnector::DataRequestState::Pending;
    m_isPending ? ShowPending() : ShowDefault();
    // Must come last, as both displays set a status text of their own, which would replace the
    // error.
    if (!answer.Success()) ShowStatus(GetString("request_failed"), _error);
}

} // namespace ZelCenterTool
