/*
 * Connects the bar's two buttons to the help centre, and colours the bar from the theme. The back
 * button can be hidden separately, while the other one stays.
 */
#include "helpcentre/NavBarElement.h"

#include "helpcentre/HelpCenterWrapper.h"
#include "helpcentre/NavigationController.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"

REGISTER_COMPONENT(ZelCenterTool::NavBarElement)

namespace ZelCenterTool {

void NavBarElement::OnWake()
{
    BaseElement::OnWake();
    // Both handlers look up the help centre when they are clicked, so it needn't be available yet
    // when the bar wakes.
    _backButton->OnClick.Add(this, [] { ZelCenter::HelpCenter()->Navigation().Pop(); });
    _doneButton->OnClick.Add(this, [] { ZelCenter::HelpCenter()->Close(); });
}

void NavBarElement::ApplyTheme(const ZelCenterTheme& theme)
{
    SetBackgroundColor(theme.NavbarBackgroundColor);
    _title->SetColor(theme.NavbarForegroundColor);
    // The icons share the title's colour, to stand out from the same background.
    for (const Ref<Sprite>& icon : _icons)
        Tint(*icon, theme.NavbarForegroundColor);
}

void NavBarElement::ShowBackButton() { _backButton->GetObject().SetActive(true); }
void NavBarElement::HideBackButton() { _backButton->GetObject().SetActive(false); }

} // namespace ZelCenterTool
