#pragma once

#include "match/state/ExecutableBooster.h"
#include "match/state/GameState.h"
#include "realtime/schema/match_generated.h"

// Returns the state of a running match, to be stored or sent by tests. Every field is set, and most values differ, so
// that no two fields can be confused. The board has 9 x 9 squares, and a third of them are filled.
inline GameState FullState()
{
    GameState state;
    state.player1Id = 1'000'000'007;
    state.player2Id = 4'000'000'000'000;
    state.m_maxTurns = 10;
    for (int i = 3; i < 10; ++i)
        state.m_turnsToRun.emplace_back(i, i % 2 == 0 ? state.player1Id : state.player2Id);
    state.m_currentTurnStatedAtTick = 5'000'000'000;
    state.m_currentTurnWillEndAtTick = 5'000'060'000;
    state.m_tileBagSeed = -5;
    int32_t id = 0;
    const auto makeTile = [&](int64_t owner) {
        const char16_t letter = id % 7 == 0 ? u'Å' : static_cast<char16_t>('A' + id % 26);
        ++id;
        auto tile = std::make_shared<Tile>(letter, /*score=*/id % 10, id, owner);
        tile->m_blockedUntil = id % 3;
        tile->m_burnsAt = id % 3 - 1; // also `Tile::Never`, which is -1
        return tile;
    };
    state.m_boardLayout = Grid<SimpleBoardSquare>(9, 9);
    for (int x = 0; x < 9; ++x)
        for (int y = 0; y < 9; ++y) {
            SimpleBoardSquare& square = state.m_boardLayout(x, y);
            square.m_letterMultiplier = 1 + x % 3;
            square.m_startSquare = x == 4 && y == 4;
            square.m_blocked = x == 5 ? y % 3 : 0;                 // free, a stone or ice
            square.m_blockedUntil = square.m_blocked == 2 ? 4 : 0; // only ice melts
            if (x % 3 != 0) continue;
            square.m_filled = square.m_locked = square.m_bonusUsed = true;
            // Tests look for the tile in this corner.
            square.m_filledWith = x == 0 && y == 8
                                      ? std::make_shared<Tile>(u'Å', /*score=*/4, /*id=*/90, state.player2Id)
                                      : makeTile(y % 2 == 0 ? state.player1Id : state.player2Id);
        }
    state.m_sender = state.player1Id;
    state.m_player1Status = PlayerGameStatusProto::Active;
    state.m_player2Status = PlayerGameStatusProto::Left;
    state.m_player1Score = 120;
    state.m_player2Score = 98;
    for (int i = 0; i < 7; ++i) {
        state.m_player1Hand.push_back(makeTile(state.player1Id));
        state.m_player2Hand.push_back(makeTile(state.player2Id));
    }
    for (int i = 0; i < 3; ++i)
        for (auto* boosters : {&state.m_player1Boosters, &state.m_player2Boosters}) {
            boosters->push_back(std::make_shared<ExecutableBooster>());
            boosters->back()->m_id = i;
            boosters->back()->m_boosterName = i == 0 ? "freeze_time" : "new_hand";
        }
    state.m_boosterExecutionOrder1 = {2, 0};
    state.m_boosterExecutionOrder2 = {1};
    state.m_action = GameActionProto::Submit;
    state.m_player1TileBackId = 3;
    state.m_player2TileBackId = 4;
    state.language = "sv";
    while (state.m_tileBagFromServer.size() < 55)
        state.m_tileBagFromServer.push_back(makeTile(0));
    state.m_lastTileBagId = id;
    return state;
}
