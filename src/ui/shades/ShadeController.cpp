#include "ui/shades/ShadeController.h"

#include "effects/screen/CameraEffects.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/ShadeColor.h"

#include <utility>

REGISTER_COMPONENT(ShadeController)

void ShadeController::OnStart()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.OnModalWillShow.Add(this, &ShadeController::ShowBehind);
    navigation.OnModalWillHide.Add(this, &ShadeController::HideAfter);
    m_shadeItem->OnClick.Add(this, &ShadeController::Tap);
    m_shade->SetActive(false);
}

// The popup on top, if it has a shade.
const ViewController* ShadeController::ShadedView() const
{
    const ViewController* view = NavigationManager::Instance()->CurrentView();
    return view && view->isPopup && view->useModalShade ? view : nullptr;
}

void ShadeController::ShowBehind(ViewController& popup)
{
    if (!popup.useModalShade) return;
    MoveBehind(popup);
    m_isModalShowing = true;
    ++m_tintRequests;
    const ShadeColor* color = popup.GetComponent<ShadeColor>();
    if (CameraEffects* effects = CameraEffects::Main())
        effects->ColorizeScreen(true, 1, m_fadeDuration, color ? color->GetColorizeData() : nullptr);
    SceneObjectExtensions::CustomActivate(*m_shade, true);
}

void ShadeController::HideAfter(ViewController& popup)
{
    if (!popup.useModalShade || !m_isModalShowing) return;
    const ViewController* next = ShadedView();
    if (!next) return Release();
    MoveBehind(*next);
    if (m_tintRequests < 2) return;
    --m_tintRequests;
    if (CameraEffects* effects = CameraEffects::Main())
        effects->SetColorizeEffectUsages(effects->GetColorizeEffectUsages() - 1);
}

void ShadeController::Release()
{
    m_isModalShowing = false;
    const int requests = std::exchange(m_tintRequests, 0);
    if (CameraEffects* effects = CameraEffects::Main(); effects && requests > 0) {
        effects->SetColorizeEffectUsages(effects->GetColorizeEffectUsages() - (requests - 1));
        effects->ColorizeScreen(false, 1, m_fadeDuration);
    }
    SceneObjectExtensions::CustomActivate(*m_shade, false, m_fadeDuration);
}

// Pushing a full view over a popup hides the popup without `OnModalWillHide`, and popping that view shows the popup
// again without `OnModalWillShow`.
void ShadeController::OnUpdate()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    ViewController* view = navigation.CurrentView();
    if (!view || navigation.IsRunningViewAction()) return;
    if (m_isModalShowing && !view->isPopup)
        Release();
    else if (!m_isModalShowing && view->isPopup)
        ShowBehind(*view);
}

void ShadeController::MoveBehind(const ViewController& popup)
{
    Transform& shade = m_shade->GetTransform();
    const Vector3 position = shade.GetPosition();
    shade.SetPosition({position.x, position.y, popup.GetTransform().GetPosition().z + 1});
}

void ShadeController::Tap()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    const ViewController* view = navigation.CurrentView();
    if (view->m_shadeDismissal && m_isModalShowing && !navigation.IsRunningViewAction()) navigation.Pop();
}
