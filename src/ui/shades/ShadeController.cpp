#include "ui/shades/ShadeController.h"

#include "effects/screen/CameraEffects.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/ShadeColor.h"

#include <utility>

REGISTER_COMPONENT(ShadeController)

namespace {
constexpr float TintIntensity = 1;
} // namespace

void ShadeController::OnStart()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.OnModalWillShow.Add(this, &ShadeController::ShowShadeBehind);
    navigation.OnModalWillHide.Add(this, &ShadeController::HideOrMoveToNext);
    m_shadeItem->OnClick.Add(this, &ShadeController::OnShadeTapped);
    m_shade->SetActive(false);
}

// Returns the view on top if it is a popup with a shade, else null.
const ViewController* ShadeController::GetShadedPopup() const
{
    const ViewController* view = NavigationManager::Instance()->CurrentView();
    return view && view->isPopup && view->useModalShade ? view : nullptr;
}

void ShadeController::ShowShadeBehind(ViewController& popup)
{
    if (!popup.useModalShade) return;
    MoveShadeBehind(popup);
    m_isModalShowing = true;
    ++m_tintRequests;
    const ShadeColor* color = popup.GetComponent<ShadeColor>();
    if (CameraEffects* effects = CameraEffects::Main())
        effects->ColorizeScreen(/*fadeIn=*/true, TintIntensity, m_fadeDuration,
                                color ? color->GetColorizeData() : nullptr);
    SceneObjectExtensions::CustomActivate(*m_shade, /*active=*/true);
}

void ShadeController::HideOrMoveToNext(ViewController& popup)
{
    if (!popup.useModalShade || !m_isModalShowing) return;
    const ViewController* next = GetShadedPopup();
    if (!next) return HideShade();
    MoveShadeBehind(*next);
    // The next popup keeps the tint, so this one's request ends without a fade.
    if (m_tintRequests < 2) return; // the only request keeps the tint
    --m_tintRequests;
    if (CameraEffects* effects = CameraEffects::Main())
        effects->SetColorizeEffectUsages(effects->GetColorizeEffectUsages() - 1);
}

void ShadeController::HideShade()
{
    m_isModalShowing = false;
    const int requests = std::exchange(m_tintRequests, 0);
    // Only the last request ends with a fade.
    if (CameraEffects* effects = CameraEffects::Main(); effects && requests > 0) {
        effects->SetColorizeEffectUsages(effects->GetColorizeEffectUsages() - (requests - 1));
        effects->ColorizeScreen(/*fadeIn=*/false, TintIntensity, m_fadeDuration);
    }
    // The last parameter, a delay, has no effect on a hide.
    SceneObjectExtensions::CustomActivate(*m_shade, /*active=*/false, m_fadeDuration);
}

// Notices what no event reports: a full view that is pushed over a popup hides the popup without `OnModalWillHide`.
// When the full view is popped, the popup is shown again without `OnModalWillShow`.
void ShadeController::OnUpdate()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    ViewController* view = navigation.CurrentView();
    if (!view || navigation.IsRunningViewAction()) return;
    if (m_isModalShowing && !view->isPopup)
        HideShade();
    else if (!m_isModalShowing && view->isPopup)
        ShowShadeBehind(*view);
}

void ShadeController::MoveShadeBehind(const ViewController& popup)
{
    // A larger z is farther from the player.
    Transform& shade = m_shade->GetTransform();
    const Vector3 position = shade.GetPosition();
    shade.SetPosition({position.x, position.y, popup.GetTransform().GetPosition().z + 1});
}

void ShadeController::OnShadeTapped()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    const ViewController* view = navigation.CurrentView();
    if (view->m_shadeDismissal && m_isModalShowing && !navigation.IsRunningViewAction()) navigation.Pop();
}
