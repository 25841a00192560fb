#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

// A run in a tournament, as earlier versions of the game stored it on the device.

struct TournamentBoosterState {
    std::string m_boosterId;
    bool m_used = false;
    int32_t m_useCount = 0;
    FIELDS(TournamentBoosterState, m_boosterId, m_used, m_useCount)
};

struct TournamentData {
    std::vector<TournamentBoosterState> m_boosterUseStates;
    int32_t m_losses = 0;
    int32_t m_wins = 0;
    bool isTournamentActive = false;
    OptionalText m_UUID;
    FIELDS(TournamentData, m_boosterUseStates, m_losses, m_wins, isTournamentActive, m_UUID)
};
