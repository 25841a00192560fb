#pragma once

#include "platform/objects/Component.h"

class TextMesh;
class Turn;

// Announces the player's turn just before it begins, with the number of the round.
class YourTurn : public Component {
protected:
    void OnWake() override;

private:
    void OnTurnWillBegin(const Turn& turn);

    // The banner, and the one that replaces it in the last round.
    Ref<SceneObject> m_yourTurn;
    Ref<SceneObject> m_finalTurn;
    Ref<TextMesh> m_roundIndicator;
    PUBLISH(YourTurn, Component, m_yourTurn, m_finalTurn, m_roundIndicator)
};
