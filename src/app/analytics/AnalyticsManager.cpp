/*
 * Turns events of a match, the tutorial and the player's progress into lines of the debug log. The
 * `Track` methods gather an event's values as text and give it a level; `LogCustomEvent` compares
 * that level with the one in the game's configuration and either drops the event or writes it as
 * one line. Nothing is kept between calls, but the game's configuration is read anew for each
 * event.
 */
#include "app/analytics/AnalyticsManager.h"

#include "boosters/Booster.h"
#include "match/GameState.h"
#include "match/MoveResult.h"
#include "platform/log/Debug.h"
#include "realtime/schema/end_state_generated.h"
#include "services/GameConfigMethods.h"

void AnalyticsManager::LogCustomEvent(const std::string& name, const Keys& keys, EventLevel level,
                                      EventLevel minimumLevel)
{
    const int32_t configured = GameConfigMethods::GetGameConfig().analyticsEventLevel;
    // The configured level must reach both limits. The `Track` methods pass `Critical`, which is
    // 0, as the minimum, so the event's own level decides: `SubmitTurn` is `Interesting`, so a
    // configured 1 drops it and 2 lets it through.
    if (configured < static_cast<int32_t>(level) || configured < static_cast<int32_t>(minimumLevel)) return;
    std::string text = "event " + name;
    // `Keys` is a sorted map, so the pairs come out by name and not in the order in which a caller
    // lists them: "event SubmitTurn roomId=... timeLeft=... timeRanOut=False turn=3".
    for (const auto& [key, value] : keys)
        text += " " + key + "=" + value;
    Debug::Log(text);
}

void AnalyticsManager::TrackStartGame(const std::string& gameId)
{
    LogCustomEvent("StartGame", {{"roomId", gameId}}, EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackSubmitTurn(const std::string& gameId, const GameState&, const MoveResult* move, int turn,
                                       int64_t timeLeft, bool timeRanOut)
{
    Keys keys{{"roomId", gameId},
              {"turn", std::to_string(turn)},
              {"timeLeft", std::to_string(timeLeft)},
              {"timeRanOut", timeRanOut ? "True" : "False"}};
    // For a pass both keys are left out, which tells it apart from a move that scored 0.
    if (move) {
        keys["scoreThisTurn"] = std::to_string(move->GetScore());
        keys["playedWord"] = move->GetWord();
    }
    LogCustomEvent("SubmitTurn", keys, EventLevel::Interesting, EventLevel::Critical);
}

void AnalyticsManager::TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                                SubmitFailedReason reason)
{
    // `Verbose` is the highest level, so failed attempts are logged only if the configured level
    // is at least 3.
    LogCustomEvent("TriedSubmit",
                   {{"roomId", gameId},
                    {"turn", std::to_string(turn)},
                    {"timeLeft", std::to_string(timeLeft)},
                    {"failedReason", EnumeratorName(reason)}},
                   EventLevel::Verbose, EventLevel::Critical);
}

void AnalyticsManager::TrackPlayedBooster(const std::string& gameId, const GameState& state, const Booster& booster)
{
    // Counts from 1: with `m_maxTurns` at 20, 20 turns left to run give turn 1, and 15 give turn
    // 6. The arithmetic is unsigned, so the list must not hold more than `m_maxTurns` + 1 entries.
    const size_t turn = state.m_maxTurns - state.m_turnsToRun.size() + 1;
    // The state stores scores by seat, so the local player's seat has to be looked up first.
    const int32_t score = state.IsPlayer1LocalPlayer() ? state.m_player1Score : state.m_player2Score;
    LogCustomEvent("PlayedBooster",
                   {{"roomId", gameId},
                    {"turn", std::to_string(turn)},
                    {"score", std::to_string(score)},
                    {"boosterId", booster.boosterInternalName}},
                   EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackCompleteGame(const std::string& gameId, const GameState&,
                                         PlayerEndGameStatusProto endStatus)
{
    LogCustomEvent("CompleteGame", {{"roomId", gameId}, {"endGameType", EnumNamePlayerEndGameStatusProto(endStatus)}},
                   EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep step)
{
    // Sends the same step twice, as its name and as its number, so renaming an enumerator changes
    // the first value and reordering them can change the second.
    LogCustomEvent(
        "TutorialFunnel",
        {{"tutorialStep", std::string(EnumeratorName(step))}, {"step", std::to_string(static_cast<int32_t>(step))}},
        EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackRankChanged()
{
    LogCustomEvent("RankChanged", {}, EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackConsumeEnergy()
{
    LogCustomEvent("ConsumeEnergy", {}, EventLevel::Important, EventLevel::Critical);
}
