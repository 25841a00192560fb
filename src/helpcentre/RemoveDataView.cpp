#include "helpcentre/RemoveDataView.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ZelCenterTool::RemoveDataView)

namespace ZelCenterTool {

using Localisation::GetString;

void RemoveDataView::OnWake()
{
    AbstractDataManagementView::OnWake();
    _removeDataButton->OnClick.Add(this, &RemoveDataView::OnRemoveDataButtonClick);
    _cancelRemoveDataButton->OnClick.Add(this, &RemoveDataView::OnCancelRemoveDataButtonClick);
    _confirmButton->OnClick.Add(this, &RemoveDataView::OnRemovalConfirmed);
    _cancelButton->OnClick.Add(this, [this] { OnRemovalCancelled("remove_data_cancel_button"); });
    _closeConfirmationButton->OnClick.Add(this, [this] { OnRemovalCancelled("remove_data_close_button"); });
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
    SceneObjectExtensions::CustomActivate(*_removeDataConfirmationView, true);
    ZelCenter::TriggerEvent("remove_data_confirmation_view");
}

void RemoveDataView::OnRemovalConfirmed()
{
    ZelCenter::TriggerEvent("remove_data_confirmation_button");
    SceneObjectExtensions::CustomActivate(*_removeDataConfirmationView, false);
    ShowPending();
    _privacyManager->RequestDataRemoval();
    GetLatestDataRequestStatus(); // requests are answered in order
}

void RemoveDataView::OnRemovalCancelled(std::string_view element)
{
    ZelCenter::TriggerEvent(element);
    SceneObjectExtensions::CustomActivate(*_removeDataConfirmationView, false);
}

void RemoveDataView::OnCancelRemoveDataButtonClick()
{
    ShowDefault();
    _privacyManager->CancelDataRemoval();
    GetLatestDataRequestStatus();
}

// What the backend doesn't confirm isn't under way, whatever was asked of it.
void RemoveDataView::OnDataRequestStatusResponse(const OstrelConnector::PrivacyResponse& answer)
{
    m_isPending = answer.HasDataRemovalStatus() &&
                  answer.dataRemovalStatus->GetState() == OstrelConnector::DataRequestState::Pending;
    m_isPending ? ShowPending() : ShowDefault();
}

void RemoveDataView::OnNoAnswer()
{
    m_isPending ? ShowPending() : ShowDefault();
    ShowStatus(GetString("request_failed"), _error);
}

} // namespace ZelCenterTool
