#pragma once

#include "platform/objects/Component.h"

#include <array>

class GamePlayer;

// Decides who plays a match, and who begins.
class SetupGamePlayers : public Component {
public:
    // Returns the player who plays the turns 0, 2, 4 …, then the other one. Deactivates all players that don't take
    // part. In a match without a server, this also stakes the player's trophies.
    std::array<Ref<GamePlayer>, 2> GetGamePlayersForGame();

private:
    // For a match on a server, whose state gives the order of the players.
    void SetGamePlayersForGame(GamePlayer& localPlayer);
    void CreateLocalGameAgainstAI();
    void ActivateNeededPlayers();

    Ref<GamePlayer> m_localPlayer;
    Ref<GamePlayer> m_localAiPLayer; // a bot in the local player's place; never takes part, and may be missing
    Ref<GamePlayer> m_opponentPlayer;
    Ref<GamePlayer> m_aiPlayer;
    std::array<Ref<GamePlayer>, 2> m_playersInOrder;
    PUBLISH(SetupGamePlayers, Component, m_localPlayer, m_localAiPLayer, m_opponentPlayer, m_aiPlayer)
};
