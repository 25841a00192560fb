/*
 * Lets the player switch between two views with buttons, and leave them step by step with the back
 * key. Whether a view is open is read from its object's active flag, so nothing has to be kept in
 * step with it.
 */
#include "helpcentre/DataManagementWrapper.h"

#include "helpcentre/AbstractDataManagementView.h"
#include "helpcentre/RemoveDataConfirmationView.h"
#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"

REGISTER_COMPONENT(ZelCenterTool::DataManagementWrapper)

namespace ZelCenterTool {

void DataManagementWrapper::OnWake()
{
    _requestDataButton->OnClick.Add(this, [this] { OpenView(*_requestDataView, *_removeDataView); });
    _removeDataButton->OnClick.Add(this, [this] { OpenView(*_removeDataView, *_requestDataView); });
    _closeWrapperButton->OnClick.Add(this, &DataManagementWrapper::Close);
}

void DataManagementWrapper::OnUpdate()
{
    if (!Touch::WasBackPressed()) return;
    const auto isOpen = [](const Component& view) { return view.GetObject().IsActiveSelf(); };
    // The confirmation comes first and each branch returns, so one press closes one layer: the
    // confirmation, then a view, and the panel itself only when none of the three is open.
    if (isOpen(*_removeDataConfirmationView)) return _removeDataConfirmationView->Close();
    for (AbstractDataManagementView* view : {_requestDataView.Get(), _removeDataView.Get()})
        if (isOpen(*view)) return view->Close();
    Close();
}

void DataManagementWrapper::Open()
{
    // A view that was still active when the panel was last closed would otherwise appear again.
    for (const Component* view : std::initializer_list<const Component*>{_removeDataConfirmationView.Get(),
                                                                         _requestDataView.Get(), _removeDataView.Get()})
        view->GetObject().SetActive(false);
    AbstractViewWrapper::Open();
    ZelCenter::TriggerEvent("privacy_controls_view");
}

void DataManagementWrapper::OpenView(AbstractDataManagementView& view, AbstractDataManagementView& viewToHide)
{
    viewToHide.GetObject().SetActive(false);
    view.Open();
}

} // namespace ZelCenterTool
