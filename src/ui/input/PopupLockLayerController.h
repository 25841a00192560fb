#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <vector>

class ViewController;

// Disables touches for some layers from the moment when a popup opens until a popup closes.
//
//     {"type": "PopupLockLayerController", "m_inputLayers": ["Board", "Menu"]}
class PopupLockLayerController : public Component {
public:
    void HandlePopupWasShown(ViewController& popup) { LockInput(true); }
    void HandlePopupWasDismissed(ViewController& popup) { LockInput(false); }
    void HandlePopupWasCovered(ViewController& popup);
    void LockInput(bool locked);

protected:
    void OnWake() override;

private:
    std::vector<std::string> m_inputLayers; // ids of `InputLayerInterface`
    bool m_wasLocked = false;               // whether the layers are locked now
    PUBLISH(PopupLockLayerController, Component, m_inputLayers)
};
