#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "platform/objects/Math.h"

// An invisible area over the whole screen, behind a small panel: it reports the taps beside the panel.
class CloseOverlay : public Component {
public:
    Event<> OnDismiss;

protected:
    void OnStart() override;

private:
    void Click() { OnDismiss(); }

    Vector2 m_size{1000, 2000};
    PUBLISH(CloseOverlay, Component, m_size)
};
