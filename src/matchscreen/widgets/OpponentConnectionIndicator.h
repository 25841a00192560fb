#pragma once

#include "platform/objects/Component.h"

#include <string>

// Marks the opponent's panel while their device isn't connected to the room.
class OpponentConnectionIndicator : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(bool visible);

    Ref<SceneObject> m_opponentIndicator;

    std::string m_opponentId; // as text, by which the room knows its players
    bool m_visible = false;
    PUBLISH(OpponentConnectionIndicator, Component, m_opponentIndicator)
};
