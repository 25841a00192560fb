#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <map>
#include <string>

class GameState;
class MoveResult;
struct Booster;
enum class PlayerEndGameStatusProto : int8_t;

// The one entry through which the game reports what players do.
class AnalyticsManager {
public:
    // Events above the configured level aren't sent.
    enum class EventLevel : int32_t { Critical = 0, Important = 1, Interesting = 2, Verbose = 3 };
    // Why a word wasn't accepted.
    enum class SubmitFailedReason : int32_t { NoTiles = 0, NotOnStart = 1, NotInLine = 2, IncorrectWord = 3 };
    using Keys = std::map<std::string, std::string>;

    static void LogCustomEvent(const std::string& name, const Keys& keys, EventLevel level, EventLevel minimumLevel);

    // `gameId` as `GameFlow::GetGameId` gives it.
    static void TrackStartGame(const std::string& gameId);
    // Without a move the player has passed.
    static void TrackSubmitTurn(const std::string& gameId, const GameState& state, const MoveResult* move, int turn,
                                int64_t timeLeft, bool timeRanOut);
    static void TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                         SubmitFailedReason reason);
    static void TrackPlayedBooster(const std::string& gameId, const GameState& state, const Booster& booster);
    static void TrackCompleteGame(const std::string& gameId, const GameState& state,
                                  PlayerEndGameStatusProto endStatus);
};

ENUMERATORS(AnalyticsManager::SubmitFailedReason, NoTiles, NotOnStart, NotInLine, IncorrectWord)
