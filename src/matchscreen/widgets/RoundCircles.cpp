/*
 * Creates the dots of one player and follows the match through its turn events. The start of one
 * of that player's turns brightens the whole row and marks the dot of the turn; its end marks the
 * dot as played and dims the row again. Turns of the other player are ignored.
 */
#include "matchscreen/widgets/RoundCircles.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/drawing/Sprite.h"
#include "platform/objects/SceneObject.h"
#include "ui/layout/FixedLayout.h"

REGISTER_COMPONENT(RoundCircles)

void RoundCircles::OnWake()
{
    GameFlow& match = *GameFlow::Instance();
    match.OnTurnBegin.Add(this, &RoundCircles::OnTurnBegin);
    match.OnTurnEnd.Add(this, &RoundCircles::OnTurnEnd);
    // A match of 10 turns gives 5 dots.
    for (int i = 0; i < match.GetNumberOfTurns() / 2; ++i) // the players take turns, so half of them are one player's
        m_circles.emplace_back(SceneObject::Instantiate(*m_roundCircle, &GetObject()));
    m_fixedLayout->SetNumberOfColumns(match.GetNumberOfTurns()); // enough to keep all dots in one row
    Tint(m_dimColor);
}

void RoundCircles::OnTurnBegin(const Turn& turn)
{
    if (!IsTurnOfPlayer(turn)) return;
    Tint(Color()); // white: the sprites' own colours
    // The index counts the turns of both players, so turns 4 and 5 both belong to dot 2, whoever
    // of the two began.
    m_circles[static_cast<size_t>(turn.m_index / 2)]->SetSprite("round_dot_active");
}

void RoundCircles::OnTurnEnd(const Turn& turn)
{
    if (!IsTurnOfPlayer(turn)) return;
    m_circles[static_cast<size_t>(turn.m_index / 2)]->SetSprite("round_dot_highlight");
    Tint(m_dimColor);
}

bool RoundCircles::IsTurnOfPlayer(const Turn& turn) const
{
    return turn.GetPlayer()->IsLocalPlayer() == m_isLocalPlayer;
}

void RoundCircles::Tint(Color color)
{
    for (const Ref<Sprite>& circle : m_circles)
        circle->SetColor(color);
}
