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

    Ref<SceneObject> m_yourTurn;    // the banner
    Ref<SceneObject> m_finalTurn;   // the banner of the last round
    Ref<TextMesh> m_roundIndicator; // on `m_yourTurn`
    PUBLISH(YourTurn, Component, m_yourTurn, m_finalTurn, m_roundIndicator)
};
