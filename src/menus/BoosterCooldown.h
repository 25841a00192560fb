#pragma once

#include "platform/objects/Component.h"

#include <string_view>

class TextMesh;

// Shows on a card how long its cooldown still lasts.
class BoosterCooldown : public Component {
public:
    void ShowCooldown();
    void HideCooldown();
    void SetText(std::string_view text);

private:
    Ref<SceneObject> m_frame;
    Ref<TextMesh> m_cooldownText;
    PUBLISH(BoosterCooldown, Component, m_frame, m_cooldownText)
};
