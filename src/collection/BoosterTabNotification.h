#pragma once

#include "platform/objects/Component.h"

class TextMesh;
struct TWUserState;

// The badge on the tab of the card collection, with the number of new cards.
class BoosterTabNotification : public Component {
protected:
    void OnStart() override;

private:
    void UpdateBadge(const TWUserState& state);

    Ref<SceneObject> m_badge;
    Ref<TextMesh> m_label;
    PUBLISH(BoosterTabNotification, Component, m_badge, m_label)
};
