/*
 * Turns a state into visibility, a text and two colours. All of them are set on every call, so
 * nothing remains of the state before, such as the error colours when loading starts again.
 */
#include "helpcentre/PreloaderElement.h"

#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"

REGISTER_COMPONENT(ZelCenterTool::PreloaderElement)

namespace ZelCenterTool {

using Localisation::GetString;

namespace {

std::string LoadingText(const std::string& pageTitle)
{
    // Without a title the general text is used; otherwise the title is filled into the text.
    return pageTitle.empty() ? GetString("loading") : FillText(GetString("loading_what"), {pageTitle});
}

} // namespace

void PreloaderElement::Show(PreloaderState state, const std::string& pageTitle)
{
    // `Hidden` only deactivates the object. The lines below still run and give it the look of
    // loading.
    GetObject().SetActive(state != PreloaderState::Hidden);
    const bool hasFailed = state == PreloaderState::Error;
    _loadingTextField->SetText(hasFailed ? GetString("loading_error") : LoadingText(pageTitle));
    const ZelCenterTheme& theme = ZelCenterSettings::Instance().theme;
    _loadingTextField->SetColor(hasFailed ? theme.PreloaderErrorForegroundColor
                                          : theme.PreloaderLoadingForegroundColor);
    SetBackgroundColor(hasFailed ? theme.PreloaderErrorBackgroundColor : theme.PreloaderLoadingBackgroundColor);
}

} // namespace ZelCenterTool
