#pragma once

#include "platform/objects/Component.h"

#include <string_view>

class TextMesh;

// Tells on a card how long it has to rest.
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
