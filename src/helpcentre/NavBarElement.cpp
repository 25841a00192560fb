#include "helpcentre/NavBarElement.h"

#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/ZelCenter.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::NavBarElement)

namespace ZelCenterTool {

void NavBarElement::OnWake()
{
    BaseElement::OnWake();
    _backButton->OnClick.Add(this, [] { ZelCenter::HelpCenter()->Navigation().Pop(); });
    _doneButton->OnClick.Add(this, [] { ZelCenter::HelpCenter()->Close(); });
}

void NavBarElement::ShowBackButton() { _backButton->GetObject().SetActive(true); }
void NavBarElement::HideBackButton() { _backButton->GetObject().SetActive(false); }

} // namespace ZelCenterTool
