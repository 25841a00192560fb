#pragma once

#include "platform/objects/Component.h"

#include <string>

// A mark on the opponent's panel while their device has lost the room.
class OpponentConnectionIndicator : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(bool visible);

    Ref<SceneObject> m_opponentIndicator;

    std::string m_opponentId; // as the room writes it
    bool m_visible = false;
    PUBLISH(OpponentConnectionIndicator, Component, m_opponentIndicator)
};
