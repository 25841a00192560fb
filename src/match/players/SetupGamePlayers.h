#pragma once

#include "platform/objects/Component.h"

#include <array>

class GamePlayer;

// Decides who plays a match, and who begins.
class SetupGamePlayers : public Component {
public:
    // The first plays the turns 0, 2, 4 … Those who don't play are switched off.
    std::array<Ref<GamePlayer>, 2> GetGamePlayersForGame();

private:
    // As the room's state has it.
    void SetGamePlayersForGame(GamePlayer& localPlayer);
    void CreateLocalGameAgainstAI();
    void ActivateNeededPlayers();

    Ref<GamePlayer> m_localPlayer;
    Ref<GamePlayer> m_localAiPLayer; // may be missing
    Ref<GamePlayer> m_opponentPlayer;
    Ref<GamePlayer> m_aiPlayer;
    std::array<Ref<GamePlayer>, 2> m_playersInOrder;
    PUBLISH(SetupGamePlayers, Component, m_localPlayer, m_localAiPLayer, m_opponentPlayer, m_aiPlayer)
};
