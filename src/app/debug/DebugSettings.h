#pragma once

#include "platform/objects/Component.h"

class ClickableItem;
class ViewController;

// The button that opens the debug menu. Hidden in production builds.
class DebugSettings : public Component {
protected:
    void OnStart() override;

private:
    Ref<ClickableItem> m_button;
    Ref<ViewController> m_debugView;
    PUBLISH(DebugSettings, Component, m_button, m_debugView)
};
