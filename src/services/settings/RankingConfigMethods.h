#pragma once

#include <cstdint>

enum class PlayerEndGameStatusProto : int8_t;

// Trophies and leagues, by the rules of the server's settings.
class RankingConfigMethods {
public:
    // The game shows neither.
    static bool RankingHidden();
    // The player's trophies after a match with that end.
    static int32_t GetNewThropieRating(int32_t playerTrophies, int32_t opponentTrophies,
                                       PlayerEndGameStatusProto status);
};
