#include "services/analytics/AnalyticsManager.h"

#include "platform/log/Debug.h"
#include "realtime/schema/end_state_generated.h"
#include "services/boosters/Booster.h"
#include "services/player/MatchFigures.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "words/MoveResultSimple.h"

void AnalyticsManager::LogCustomEvent(const std::string& name, const Keys& keys, EventLevel level,
                                      EventLevel minimumLevel)
{
    const int32_t configured = GameConfigMethods::GetGameConfig().analyticsEventLevel;
    if (configured < static_cast<int32_t>(level) || configured < static_cast<int32_t>(minimumLevel)) return;
    std::string text = "event " + name;
    for (const auto& [key, value] : keys)
        text += " " + key + "=" + value;
    Debug::Log(text);
}

void AnalyticsManager::TrackStartGame(const std::string& gameId)
{
    LogCustomEvent("StartGame", {{"roomId", gameId}}, EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackSubmitTurn(const MatchFigures& figures, const MoveResultSimple* move, int turn,
                                       int64_t timeLeft, bool timeRanOut)
{
    Keys keys{{"roomId", figures.gameId},
              {"turn", std::to_string(turn)},
              {"timeLeft", std::to_string(timeLeft)},
              {"timeRanOut", timeRanOut ? "True" : "False"}};
    if (move) {
        keys["scoreThisTurn"] = std::to_string(move->GetScore());
        keys["playedWord"] = move->GetWord();
    }
    LogCustomEvent("SubmitTurn", keys, EventLevel::Interesting, EventLevel::Critical);
}

void AnalyticsManager::TrackSubmitIncorrectWord(const std::string& gameId, int turn, int64_t timeLeft,
                                                SubmitFailedReason reason)
{
    LogCustomEvent("TriedSubmit",
                   {{"roomId", gameId},
                    {"turn", std::to_string(turn)},
                    {"timeLeft", std::to_string(timeLeft)},
                    {"failedReason", EnumeratorName(reason)}},
                   EventLevel::Verbose, EventLevel::Critical);
}

void AnalyticsManager::TrackPlayedBooster(const MatchFigures& figures, const Booster& booster)
{
    LogCustomEvent("PlayedBooster",
                   {{"roomId", figures.gameId},
                    {"turn", std::to_string(figures.turn)},
                    {"score", std::to_string(figures.score)},
                    {"boosterId", booster.boosterInternalName}},
                   EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackCompleteGame(const MatchFigures& figures, PlayerEndGameStatusProto endStatus)
{
    LogCustomEvent("CompleteGame",
                   {{"roomId", figures.gameId}, {"endGameType", EnumNamePlayerEndGameStatusProto(endStatus)}},
                   EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep step)
{
    LogCustomEvent(
        "TutorialFunnel",
        {{"tutorialStep", std::string(EnumeratorName(step))}, {"step", std::to_string(static_cast<int32_t>(step))}},
        EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackRankChanged()
{
    const int32_t trophies = UserMethods::PublicPlayerState().trophies;
    const int32_t league = RankingConfigMethods::GetRankingForTrophyCount(trophies).leagueId;
    LogCustomEvent("RankChanged", {{"leagueId", std::to_string(league)}}, EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackConsumeEnergy()
{
    LogCustomEvent("ConsumeEnergy", {}, EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackEnterTournament()
{
    const TWUserState& state = UserMethods::PlayerState();
    LogCustomEvent(
        "EnterTournament",
        {{"tournamentId", state.TournamentUUID.value_or("")}, {"tournamentName", state.ActiveTournamentTier}},
        EventLevel::Important, EventLevel::Critical);
}

void AnalyticsManager::TrackTournamentRechargeBooster(const std::string& boosterId)
{
    const TWUserState& state = UserMethods::PlayerState();
    LogCustomEvent("TournamentRechargeBooster",
                   {{"tournamentId", state.TournamentUUID.value_or("")},
                    {"tournamentName", state.ActiveTournamentTier},
                    {"wins", std::to_string(state.TournamentWins)},
                    {"losses", std::to_string(state.TournamentLosses)},
                    {"boosterId", boosterId}},
                   EventLevel::Important, EventLevel::Critical);
}
