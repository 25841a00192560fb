/*
 * Ties three buttons to two exclusive views and a confirmation, and overrides the wrapper's
 * opening, waking and updating to do so.
 */
#pragma once

#include "helpcentre/AbstractViewWrapper.h"

class ClickableItem;

namespace ZelCenterTool {

class AbstractDataManagementView;
class RemoveDataConfirmationView;

// The privacy panel, where players ask for a copy of their data, or for its deletion.
class DataManagementWrapper : public AbstractViewWrapper {
public:
    void Open() override;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    // Takes the counterpart as well, so that opening one view always hides the other.
    void OpenView(AbstractDataManagementView& view, AbstractDataManagementView& viewToHide);

    Ref<ClickableItem> _requestDataButton;
    Ref<ClickableItem> _removeDataButton;
    Ref<ClickableItem> _closeWrapperButton;
    Ref<AbstractDataManagementView> _requestDataView;
    Ref<AbstractDataManagementView> _removeDataView;
    // OpenView never gets this one, but Open hides it and OnUpdate closes it before the other two.
    Ref<RemoveDataConfirmationView> _removeDataConfirmationView;
    PUBLISH(DataManagementWrapper, AbstractViewWrapper, _requestDataButton, _removeDataButton, _closeWrapperButton,
            _requestDataView, _removeDataView, _removeDataConfirmationView)
};

} // namespace ZelCenterTool
