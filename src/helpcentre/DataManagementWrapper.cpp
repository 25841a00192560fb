#include "helpcentre/DataManagementWrapper.h"

#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ZelCenterTool::DataManagementWrapper)

namespace ZelCenterTool {

void DataManagementWrapper::OnWake()
{
    _requestDataButton->OnClick.Add(this, [this] { OpenView(*_requestDataView, "request_data_view"); });
    _removeDataButton->OnClick.Add(this, [this] { OpenView(*_removeDataView, "remove_data_view"); });
    _closeWrapperButton->OnClick.Add(this, &DataManagementWrapper::Close);
}

void DataManagementWrapper::OnUpdate()
{
    if (!Touch::WasBackPressed()) return;
    for (SceneObject* view : {_removeDataConfirmationView.Get(), _requestDataView.Get(), _removeDataView.Get()})
        if (view->IsActiveSelf()) return SceneObjectExtensions::CustomActivate(*view, false);
    Close();
}

void DataManagementWrapper::Open()
{
    for (SceneObject* view : {_removeDataConfirmationView.Get(), _requestDataView.Get(), _removeDataView.Get()})
        view->SetActive(false);
    AbstractViewWrapper::Open();
    ZelCenter::TriggerEvent("privacy_controls_view");
}

void DataManagementWrapper::OpenView(SceneObject& view, std::string_view element)
{
    for (SceneObject* other : {_requestDataView.Get(), _removeDataView.Get()})
        if (other != &view) other->SetActive(false);
    SceneObjectExtensions::CustomActivate(view, true);
    ZelCenter::TriggerEvent(element);
}

} // namespace ZelCenterTool
