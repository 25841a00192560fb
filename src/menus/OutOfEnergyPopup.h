#pragma once

#include "platform/objects/Singleton.h"

#include <functional>

class TextMesh;
class ViewController;

// Not built yet: offers energy to a player whose hand costs more than there is.
class OutOfEnergyPopup : public Singleton<OutOfEnergyPopup> {
public:
    // Set by whoever pushes it: called after it has closed, when the player goes to the shop.
    std::function<void()> m_goToStoreCallback;

    ViewController& GetViewController() const { return *m_outOfEnergy; }

private:
    Ref<TextMesh> m_titleText;
    Ref<ViewController> m_outOfEnergy;
    PUBLISH(OutOfEnergyPopup, Singleton<OutOfEnergyPopup>, m_titleText, m_outOfEnergy)
};
