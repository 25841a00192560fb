#pragma once

#include "helpcentre/AbstractViewWrapper.h"

class ClickableItem;

namespace ZelCenterTool {

// The privacy panel: the ways to a copy of one's data, and to being forgotten.
class DataManagementWrapper : public AbstractViewWrapper {
public:
    void Open();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OpenView(SceneObject& view, std::string_view element);

    Ref<ClickableItem> _requestDataButton;
    Ref<ClickableItem> _removeDataButton;
    Ref<ClickableItem> _closeWrapperButton;
    Ref<SceneObject> _requestDataView;
    Ref<SceneObject> _removeDataView;
    Ref<SceneObject> _removeDataConfirmationView;
    PUBLISH(DataManagementWrapper, AbstractViewWrapper, _requestDataButton, _removeDataButton, _closeWrapperButton,
            _requestDataView, _removeDataView, _removeDataConfirmationView)
};

} // namespace ZelCenterTool
