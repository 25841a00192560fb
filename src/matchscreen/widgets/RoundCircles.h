#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class FixedLayout;
class Sprite;
class Turn;

// Shows a dot for each turn of one player: played, running or still to come.
class RoundCircles : public Component {
protected:
    void OnWake() override;

private:
    void OnTurnBegin(const Turn& turn);
    void OnTurnEnd(const Turn& turn);
    bool IsTurnOfPlayer(const Turn& turn) const;
    void Tint(Color color);

    Ref<FixedLayout> m_fixedLayout;
    Ref<Sprite> m_roundCircle;                      // a template
    bool m_isLocalPlayer = false;                   // whose turns are shown
    Color m_dimColor{0.7607843f, 0.8666667f, 1, 1}; // during the other player's turns

    std::vector<Ref<Sprite>> m_circles;
    PUBLISH(RoundCircles, Component, m_fixedLayout, m_roundCircle, m_isLocalPlayer, m_dimColor)
};
