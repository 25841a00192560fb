#include "ui/input/PopupLockLayerController.h"

#include "ui/input/InputLayerInterface.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(PopupLockLayerController)

void PopupLockLayerController::OnWake()
{
    NavigationManager* navigation = NavigationManager::Instance();
    if (!navigation) return;
    navigation->OnModalWillShow.Add(this, &PopupLockLayerController::HandlePopupWasShown);
    navigation->OnModalWillHide.Add(this, &PopupLockLayerController::HandlePopupWasDismissed);
    // For a popup that a full view covers and later uncovers, only these two events are raised.
    navigation->OnModalHidden.Add(this, &PopupLockLayerController::HandlePopupWasCovered);
    navigation->OnModalShown.Add(this, &PopupLockLayerController::HandlePopupWasShown);
}

// Frees the layers if a full view covers the popup, but not if another popup is on top.
void PopupLockLayerController::HandlePopupWasCovered(ViewController&)
{
    if (!NavigationManager::Instance()->CurrentView()->isPopup) LockInput(false);
}

void PopupLockLayerController::LockInput(bool locked)
{
    if (locked == m_wasLocked) return;
    InputLayerInterface& layers = *InputLayerInterface::Instance();
    for (const std::string& id : m_inputLayers)
        if (locked)
            layers.DisableLayerInput(id);
        else
            layers.EnableLayerInput(id);
    m_wasLocked = locked;
}
