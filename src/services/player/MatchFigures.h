#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The figures of a match that statistics, reports and challenges need. They are plain copies, so that those rooms don't
// need the match's own objects.
struct MatchFigures {
    std::string gameId; // names the match in reports
    int64_t playerUserId = 0;
    int64_t opponentUserId = 0;
    bool isFirstPlayer = false;
    std::string botProfile; // empty when the opponent is a person
    int32_t turn = 0;       // from 1, over both players; after the last turn, `maxTurns` + 1
    int32_t maxTurns = 0;
    int32_t score = 0; // of the player on this device
    int32_t opponentScore = 0;
    int32_t tilesOnBoard = 0;                // the player's own
    std::vector<std::string> playedBoosters; // by the player on this device, in the order of play
    std::string hand;                        // the player's letters
    std::string board;                       // the letters on the board, row by row
};
