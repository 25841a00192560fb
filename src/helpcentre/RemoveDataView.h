#pragma once

#include "helpcentre/AbstractDataManagementView.h"

namespace ZelCenterTool {

class RemoveDataConfirmationView;

// Asks the backend to delete the player's data, after a confirmation. Until the data is deleted, the player can cancel
// the request here.
class RemoveDataView : public AbstractDataManagementView {
public:
    void Open() override;

protected:
    void OnWake() override;
    void ShowDefault() override;
    void OnDataRequestStatusResponse(const PrivacyResponseModel& answer) override;

private:
    void ShowPending();
    void OnRemoveDataButtonClick();
    void OnRemovalConfirmed();
    void OnCancelRemoveDataButtonClick();

    Ref<ClickableItem> _removeDataButton;
    Ref<ClickableItem> _cancelRemoveDataButton;
    Ref<RemoveDataConfirmationView> _removeDataConfirmationView;
    bool m_isPending = false; // whether a removal is under way, by the backend's latest successful answer
    PUBLISH(RemoveDataView, AbstractDataManagementView, _removeDataButton, _cancelRemoveDataButton,
            _removeDataConfirmationView)
};

} // namespace ZelCenterTool
