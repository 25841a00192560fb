#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <map>
#include <string>

class MoveResultSimple;
struct Booster;
struct MatchFigures;
enum class PlayerEndGameStatusProto : int8_t;

// How far a new player has come in the tutorial.
enum class TutorialTrackingStep : int32_t {
    Unknown = 0,
    Step_1_MainMenuVisible = 1,
    Step_2_PlayerClickedPlay = 2,
    Step_3_GameLoaded = 3,
    Step_4_TilerShowsGhostedTilesHello = 4,
    Step_5_Submit_Hello = 5,
    Step_6_TilerPlacedMango = 6,
    Step_7_PlayerShouldMakeRemix = 7,
    Step_8_TilerPlaceHome = 8,
    Step_9_RevealFirstAid = 9,
    Step_10_ActivateFirstAid = 10,
    Step_11_TilerSubmitWordTurn6 = 11,
    Step_12_RevealNewHand = 12,
    Step_13_ActivateNewHand = 13,
    Step_14_PlayerSubmitWordOnItsOwn = 14,
    Step_15_TilerSubmitTurn8 = 15,
    Step_16_RevealFreezeTime = 16,
    Step_17_PlayerSubmitWordLastRound = 17,
    Step_18_TilerSubmitWordLastRound = 18,
    Step_20_Select_Username = 25,
    Conditional_PlayerRunningOutOfTime = 200,
    Conditional_Skip_Tutorial = 201,
};
ENUMERATORS(TutorialTrackingStep, Unknown, Step_1_MainMenuVisible, Step_2_PlayerClickedPlay, Step_3_GameLoaded,
            Step_4_TilerShowsGhostedTilesHello, Step_5_Submit_Hello, Step_6_TilerPlacedMango,
            Step_7_PlayerShouldMakeRemix, Step_8_TilerPlaceHome, Step_9_RevealFirstAid, Step_10_ActivateFirstAid,
            Step_11_TilerSubmitWordTurn6, Step_12_RevealNewHand, Step_13_ActivateNewHand,
            Step_14_PlayerSubmitWordOnItsOwn, Step_15_TilerSubmitTurn8, Step_16_RevealFreezeTime,
            Step_17_PlayerSubmitWordLastRound, Step_18_TilerSubmitWordLastRound, Step_20_Select_Username,
            Conditional_PlayerRunningOutOfTime, Conditional_Skip_Tutorial)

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
    static void TrackSubmitTurn(const MatchFigures& figures, const MoveResultSimple* move, int turn, int64_t timeLeft,
                                bool timeRanOut);
    static void TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                         SubmitFailedReason reason);
    static void TrackPlayedBooster(const MatchFigures& figures, const Booster& booster);
    static void TrackCompleteGame(const MatchFigures& figures, PlayerEndGameStatusProto endStatus);
    static void TrackTutorialFunnel(TutorialTrackingStep step);
    static void TrackRankChanged();
    static void TrackConsumeEnergy();
    static void TrackEnterTournament();
    static void TrackTournamentRechargeBooster(const std::string& boosterId);
};

ENUMERATORS(AnalyticsManager::SubmitFailedReason, NoTiles, NotOnStart, NotInLine, IncorrectWord)
