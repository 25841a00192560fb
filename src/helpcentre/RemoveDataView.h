#pragma once

#include "helpcentre/AbstractDataManagementView.h"

namespace ZelCenterTool {

// Asks to be forgotten, once the player is sure, and takes it back as long as that is possible.
class RemoveDataView : public AbstractDataManagementView {
protected:
    void OnWake() override;
    void ShowDefault() override;
    void OnDataRequestStatusResponse(const OstrelConnector::PrivacyResponse& answer) override;
    void OnNoAnswer() override;

private:
    void ShowPending();
    void OnRemoveDataButtonClick();
    void OnRemovalConfirmed();
    void OnRemovalCancelled(std::string_view element);
    void OnCancelRemoveDataButtonClick();

    Ref<ClickableItem> _removeDataButton;
    Ref<ClickableItem> _cancelRemoveDataButton;
    Ref<SceneObject> _removeDataConfirmationView;
    Ref<ClickableItem> _confirmButton;
    Ref<ClickableItem> _cancelButton;
    Ref<ClickableItem> _closeConfirmationButton;
    bool m_isPending = false; // as the backend said last
    PUBLISH(RemoveDataView, AbstractDataManagementView, _removeDataButton, _cancelRemoveDataButton,
            _removeDataConfirmationView, _confirmButton, _cancelButton, _closeConfirmationButton)
};

} // namespace ZelCenterTool
