#pragma once

#include "platform/objects/Component.h"

// Submits the word that the local player has laid out.
class SubmitButton : public Component {
public:
    // Whether a press counts.
    bool IsInteractable() const { return m_interactable; }
    void SetInteractive(bool interactive) { m_interactable = interactive; }

private:
    bool m_interactable = false;
    PUBLISH(SubmitButton, Component)
};
