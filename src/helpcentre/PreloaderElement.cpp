#include "helpcentre/PreloaderElement.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(ZelCenterTool::PreloaderElement)

namespace ZelCenterTool {

void PreloaderElement::Show(PreloaderState state)
{
    GetObject().SetActive(state != PreloaderState::Hidden);
    const bool hasFailed = state == PreloaderState::Error;
    _loadingTextField->SetText(Localisation::GetString(hasFailed ? "loading_error" : "loading"));
    const ZelCenterTheme& theme = ZelCenterSettings::Instance().theme;
    _loadingTextField->SetColor(hasFailed ? theme.PreloaderErrorForegroundColor
                                          : theme.PreloaderLoadingForegroundColor);
}

} // namespace ZelCenterTool
