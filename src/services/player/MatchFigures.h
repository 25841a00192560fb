#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What statistics, reports and challenges count of a match. Passed to them in place of the match's own objects.
struct MatchFigures {
    std::string gameId; // by which the match is known outside
    int64_t playerUserId = 0;
    int64_t opponentUserId = 0;
    bool isFirstPlayer = false;
    std::string botProfile; // empty when the opponent is a person
    int32_t turn = 0;       // of both players, the first is 1
    int32_t maxTurns = 0;
    int32_t score = 0; // of the player on this device
    int32_t opponentScore = 0;
    int32_t tilesOnBoard = 0;                // the player's own
    std::vector<std::string> playedBoosters; // by the player, in their order
    std::string hand;                        // the player's letters
    std::string board;                       // row by row
};
