#pragma once

#include "helpcentre/AbstractDataManagementView.h"

namespace ZelCenterTool {

class RemoveDataConfirmationView;

// Asks to be forgotten, once the player is sure, and takes it back as long as that is possible.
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
    bool m_isPending = false; // as the backend said last
    PUBLISH(RemoveDataView, AbstractDataManagementView, _removeDataButton, _cancelRemoveDataButton,
            _removeDataConfirmationView)
};

} // namespace ZelCenterTool
