#pragma once

#include "helpcentre/AbstractDataManagementView.h"

namespace ZelCenterTool {

class InputTextElement;

// Asks the backend for a copy of all that it stores about the player, and shows the password that opens the copy.
class RequestDataView : public AbstractDataManagementView {
public:
    void Open() override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void ShowDefault() override;
    void OnDataRequestStatusResponse(const PrivacyResponseModel& answer) override;

private:
    void ShowPending();
    void OnInputFieldChanged();
    void OnSendEmailButtonClick();
    static std::string DescribeLocationOfCopy();

    Ref<TextMesh> _description;
    Ref<InputTextElement> _emailInput;
    Ref<ClickableItem> _sendEmailButton;
    PUBLISH(RequestDataView, AbstractDataManagementView, _description, _emailInput, _sendEmailButton)
};

} // namespace ZelCenterTool
