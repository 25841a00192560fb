/*
 * Lets the player leave the settings or resign during a match. A click on the overlay, the back
 * button and the coming result all lead to `HideOverlay`, as does `Resign` before it ends the
 * match.
 */
#include "matchscreen/popups/Settings.h"

#include "effects/screen/CameraEffects.h"
#include "match/flow/GameFlow.h"
#include "match/popups/PopupManager.h"
#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/CommonHelper.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/texts/Text.h"

#include <utility>

REGISTER_COMPONENT(Settings)

namespace {

constexpr float FadeTime = 0.3f;

} // namespace

void Settings::OnStart()
{
    m_uiItemOverlay->OnClick.Add(this, &Settings::HideOverlay);
    PopupManager::Instance()->OnResultWillShow.Add(this, &Settings::HideOverlay);
    m_resignButton->OnClick.Add(this, &Settings::Resign);
    m_resignTitle->SetText(ToUpperCase(Text(CommonHelper::IsTutorial() ? "ui.skip_tutorial" : "ui.resign")));
}

// `PopupManager` activates the object after this call.
void Settings::OnShowView() { m_visible = true; }

void Settings::OnUpdate()
{
    // The back button counts only while the settings are visible.
    if (m_visible && Touch::WasBackPressed()) HideOverlay();
}

void Settings::HideOverlay()
{
    // Several triggers can arrive for one showing. Only the first gets past this line; another
    // would release the popup camera twice and could switch it off under a different popup.
    if (!std::exchange(m_visible, false)) return;
    // The camera is released in the callback, not at once, since the panel is still to be hidden.
    SceneObjectExtensions::CustomActivate(GetObject(), false, /*delay=*/{},
                                          [] { PopupManager::Instance()->ShowPopupCamera(false); });
    if (CameraEffects* effects = CameraEffects::Main())
        effects->ColorizeScreen(/*fadeIn=*/false, /*intensity=*/0, FadeTime);
}

void Settings::Resign()
{
    if (CommonHelper::IsTutorial())
        AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Conditional_Skip_Tutorial);
    HideOverlay();
    GameFlow& match = *GameFlow::Instance();
    if (match.IsGameOver()) return; // too late: no turn is left
    // The resignation is sent before the listeners of `OnGameOver` run.
    match.GetGameState().SendPlayerResignedState();
    match.GameOver();
}
