#include "bots/player/AIOpponentPlayer.h"
#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "platform/log/Debug.h"
#include "platform/objects/Random.h"
#include "services/RtpHost.h"
#include "services/bots/AIBehaviour.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentHelper.h"
#include "words/Letters.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <map>

namespace {

using TurnType = AIOpponentPlayer::AIGamePlan::TurnType;

int32_t ScoreOf(const FoundSolution& move) { return move.GetExpectedMoveResult()->GetScore(); }
const std::string& WordOf(const FoundSolution& move) { return move.GetExpectedMoveResult()->GetWord(); }

int32_t LengthOf(const FoundSolution& move) { return static_cast<int32_t>(Letters::FromText(WordOf(move)).size()); }

void LogPick(const std::string& rule, const FoundSolution& move, int32_t value)
{
    Debug::Log(rule + ":" + WordOf(move) + " score:" + std::to_string(value));
}

const FoundSolution& LogFallback(const FoundSolution& move)
{
    Debug::Log("FALLBACK PICK :" + WordOf(move) + " ");
    return move;
}

// The further the player has come in a tournament, the higher the bots aim.
int32_t TournamentModifier()
{
    const int32_t wins = UserMethods::PlayerState().TournamentWins;
    return (wins >= 5 ? 5 : 0) + (wins >= 9 ? 5 : 0) + (wins >= 11 ? 10 : 0);
}

// A match has five rounds, in which both players have a turn.
bool IsLastTurnOfMatch(int32_t turn) { return turn % 2 == 1 && turn / 2 >= 4; }

// Decides at random whether a bot plays weakly in a match of a tournament. If all bots scored more than the player's
// average, a player who only meets bots would never win a prize. The more matches the player has won, the fewer bots
// play weakly.
bool DecideToPlayWeakly()
{
    constexpr int32_t ChanceAtFirst = 75, LessForEachWin = 3; // in percent
    return Random::Range(0, 100) < ChanceAtFirst - LessForEachWin * UserMethods::PlayerState().TournamentWins;
}

} // namespace

// ---- the plan ----

// The bot aims at `scoreDiffModifier` points more than the other player. `scoreDiff` is how far it may miss that aim.
AIOpponentPlayer::AIGamePlan::AIGamePlan(bool playerFirst)
{
    // For each round, how many words the bot tries out: at least the first number, and fewer than the second.
    static constexpr int32_t MinFiddleCount[] = {0, 0, 0, 1, 2};
    static constexpr int32_t MaxFiddleCount[] = {1, 2, 2, 2, 3};
    for (size_t i = 0; i < turnPlans.size(); ++i) {
        turnPlans[i].minFiddleCount = MinFiddleCount[i];
        turnPlans[i].maxFiddleCount = MaxFiddleCount[i];
        turnPlans[i].scoreDiffModifier = playerFirst ? 0 : 10; // a bot that has the first turn aims for a lead
    }
    turnPlans.back().scoreDiff = 15;
    if (!OstrelRTP::RtpHost::IsTournamentMatch()) return;
    for (TurnPlan& plan : turnPlans) {
        plan.scoreDiff = 0;
        plan.scoreDiffModifier = TournamentModifier();
    }
}

AIOpponentPlayer::AIGamePlan::TurnPlan& AIOpponentPlayer::AIGamePlan::At(int32_t turn)
{
    const auto round = static_cast<size_t>(turn / 2);
    return turnPlans[std::min(round, turnPlans.size() - 1)];
}

GamePlayer& AIOpponentPlayer::GetOtherPlayer() const
{
    const GameFlow& match = *GameFlow::Instance();
    return &match.GetLocalPlayer() == this ? match.GetOpponentPlayer() : match.GetLocalPlayer();
}

int32_t AIOpponentPlayer::GetTurnIndex() const
{
    const Turn* turn = GameFlow::Instance()->GetCurrentTurn();
    return turn ? turn->m_index : 0;
}

// Also makes the plan of the match, if there is none yet.
AIOpponentPlayer::AIGamePlan::TurnPlan& AIOpponentPlayer::GetPlanForTurn()
{
    const int32_t turn = GetTurnIndex();
    if (!m_currentGamePlan) {
        const Turn* current = GameFlow::Instance()->GetCurrentTurn();
        const bool isOwnTurn = current && current->m_playerId == GetUserId();
        const bool isTurnOfSecondPlayer = turn % 2 == 1;
        // The bot is the second player if this turn is the second player's and its own, or neither.
        const bool playerFirst = isTurnOfSecondPlayer == isOwnTurn;
        m_currentGamePlan.emplace(playerFirst);
    }
    return m_currentGamePlan->At(turn);
}

void AIOpponentPlayer::ActivatePowerTurn()
{
    AIGamePlan::TurnPlan& plan = GetPlanForTurn();
    plan.turnType = TurnType::PowerTurn;
    plan.scoreDiffModifier += 20;
}

void AIOpponentPlayer::UseBoosterTargets() { GetPlanForTurn().useBoosterTargets = true; }

void AIOpponentPlayer::IncreaseFiddleAmount()
{
    AIGamePlan::TurnPlan& plan = GetPlanForTurn();
    plan.minFiddleCount = 2;
    plan.maxFiddleCount = 3;
}

// ---- the choice ----

void AIOpponentPlayer::OnFoundSolutions(std::vector<FoundSolution> solutions)
{
    Debug::Log("Found solutions: " + std::to_string(solutions.size()));
    if (m_ignoreSolver || solutions.empty()) return;
    if (m_aiBehaviour->GetDifficulty() == AIBehaviour::AIDifficulty::Tutorial) {
        m_foundSolution = PickSolution(solutions);
    } else {
        const auto tournament =
            OstrelRTP::RtpHost::IsTournamentMatch() ? TournamentHelper::GetActiveTournament() : nullptr;
        if (tournament && !m_playsWeakly.has_value()) m_playsWeakly = DecideToPlayWeakly();
        // In the tutorial's tournament, too, the bot keeps the match close.
        m_foundSolution =
            tournament && !tournament->tutorial ? PickSolutionTournament(solutions) : PickSolutionDynamic(solutions);
    }
    Debug::Log("AI: Picked word: " + WordOf(*m_foundSolution));
}

// Picks a common word with a low score, for the tutorial. If there is none, picks the highest score.
FoundSolution AIOpponentPlayer::PickSolution(std::vector<FoundSolution>& solutions) const
{
    Debug::Log("DIFFICULTY LEVEL: " + EnumeratorName(m_aiBehaviour->GetDifficulty()));
    std::ranges::sort(solutions, {}, ScoreOf);
    if (!m_frequenceyList) return solutions.back();
    for (int32_t pass = 0; pass < 5; ++pass) { // each pass allows higher scores and shorter words
        const int32_t highestScore = 5 + 5 * pass;
        const int32_t shortestWord = 4 - pass;
        const FoundSolution* longest = nullptr;
        for (const FoundSolution& move : solutions)
            if (ScoreOf(move) <= highestScore && m_frequenceyList->ContainsWord(WordOf(move)) &&
                (!longest || LengthOf(move) > LengthOf(*longest)))
                longest = &move;
        if (longest && LengthOf(*longest) >= shortestWord) return *longest;
    }
    return solutions.back();
}

// Picks a move that keeps the match close.
FoundSolution AIOpponentPlayer::PickSolutionDynamic(std::vector<FoundSolution>& solutions)
{
    const int32_t turn = GetTurnIndex();
    AIGamePlan::TurnPlan& plan = GetPlanForTurn();
    if (UserMethods::PlayerState().CurrentLooseStreak >= 1) { // help a player who has just lost
        auto& plans = m_currentGamePlan->turnPlans;           // the bot gives up its lead from the third round on
        plans[2].scoreDiffModifier = -5;
        plans[3].scoreDiffModifier = -10;
        plans[4].scoreDiffModifier = -5;
        plans[4].turnType = TurnType::TankTurn;
    }
    const int32_t otherScore = GetOtherPlayer().GetScore();
    Debug::Log("DYNAMIC DIFFICULTY LEVEL:" + EnumeratorName(m_aiBehaviour->GetDifficulty()) +
               " turn:" + std::to_string(turn / 2) + " score1:" + std::to_string(otherScore) +
               " score2:" + std::to_string(GetScore()));
    std::ranges::sort(solutions, std::greater(), ScoreOf);
    m_allSolution = solutions; // the bot also tries out some of these
    const FoundSolution fallback = Random::Pick(solutions);
    if (plan.useBoosterTargets) UseMovesWithBoosterTargets(solutions);

    const int32_t behind = otherScore - GetScore(); // below 0 if the bot leads
    const bool hasWon = behind < 0 && IsLastTurnOfMatch(turn);
    if (hasWon) plan.maxFiddleCount = 0; // the bot needn't try out words

    const int32_t aim = behind + plan.scoreDiffModifier;
    const int32_t lowestScore = std::max(0, aim - plan.scoreDiff);
    // A bot that is too far ahead for its aim may still score up to 20 points.
    const int32_t highestScore = aim + plan.scoreDiff < 0 ? 20 : aim + plan.scoreDiff;
    const FoundSolution* closest = nullptr;                       // to a draw, in case no move reaches the aim
    std::map<int32_t, std::vector<const FoundSolution*>> buckets; // by score, so that each score is equally likely
    for (const FoundSolution* move : FindCommonWords(solutions)) {
        const int32_t score = ScoreOf(*move);
        if (plan.turnType == TurnType::TankTurn && score >= behind) continue; // the bot must stay behind
        if (!closest || std::abs(score - behind) < std::abs(ScoreOf(*closest) - behind)) closest = move;
        if (score >= lowestScore && score <= highestScore) buckets[score].push_back(move);
    }
    if (!closest) return LogFallback(fallback);
    if (buckets.empty()) {
        LogPick("DYNAMIC CLOSEST PICK ", *closest, std::abs(ScoreOf(*closest) - behind));
        return *closest;
    }
    for (const auto& [score, moves] : buckets)
        Debug::Log("SCORE BUCKET " + std::to_string(score) + " - count " + std::to_string(moves.size()));
    const auto& bucket = Random::Pick(buckets).second;
    const FoundSolution& pick = *Random::Pick(bucket);
    LogPick("DYNAMIC DIFFICULTY PICK", pick, ScoreOf(pick));
    return pick;
}

FoundSolution AIOpponentPlayer::PickSolutionTournament(std::vector<FoundSolution>& solutions)
{
    const int32_t turn = GetTurnIndex();
    AIGamePlan::TurnPlan& plan = GetPlanForTurn();
    const int32_t otherScore = GetOtherPlayer().GetScore();
    const int32_t behind = otherScore - GetScore();      // below 0 if the bot leads
    const int32_t average = otherScore / (turn / 2 + 1); // the other player's points per round
    std::ranges::sort(solutions, std::greater(), ScoreOf);
    m_allSolution = solutions;
    const FoundSolution best = solutions.front(); // only for the log

    const int32_t bonusForStarting = turn % 2 == 0 ? 10 : 0;
    // A weak bot aims for three quarters of the other player's average, any other bot for the average or more.
    const int32_t target = m_playsWeakly.value_or(false) ? std::max(average, 8) * 3 / 4
                                                         : plan.scoreDiffModifier + std::max({average, behind, 10}) +
                                                               bonusForStarting + Random::Range(0, 15);
    Debug::Log("DYNAMIC HARD TARGET:" + std::to_string(target) + " turn:" + std::to_string(turn / 2) +
               " averagePlayerScore:" + std::to_string(average));
    if (plan.useBoosterTargets) UseMovesWithBoosterTargets(solutions);
    const bool hasWon = behind < 0 && IsLastTurnOfMatch(turn);
    if (hasWon) plan.maxFiddleCount = 0; // the bot needn't try out words

    const auto distance = [target](const FoundSolution& move) { return std::abs(ScoreOf(move) - target); };
    const std::vector<const FoundSolution*> common = FindCommonWords(solutions);
    const FoundSolution& pick =
        **std::ranges::min_element(common, {}, [&](const FoundSolution* move) { return distance(*move); });
    LogPick("DYNAMIC HARD PICK", pick, ScoreOf(pick));
    LogPick("BEST WORD PICK", best, ScoreOf(best));
    // If all common words score far too little, an uncommon one is laid.
    if (static_cast<float>(ScoreOf(pick)) / static_cast<float>(target) >= 0.8f) return pick;
    const FoundSolution& uncommon = *std::ranges::min_element(solutions, {}, distance);
    LogPick("UNCOMMON WORD OVERRIDE", uncommon, ScoreOf(uncommon));
    return uncommon;
}

// Returns the moves whose word is a common one, or all moves if there are none.
std::vector<const FoundSolution*> AIOpponentPlayer::FindCommonWords(const std::vector<FoundSolution>& solutions) const
{
    std::vector<const FoundSolution*> common, all;
    for (const FoundSolution& move : solutions) {
        all.push_back(&move);
        if (m_frequenceyList && m_frequenceyList->ContainsWord(WordOf(move))) common.push_back(&move);
    }
    return common.empty() ? all : common;
}

// Keeps only moves that use a target of the bot's boosters, preferably on a bonus square. If there are none, all moves
// stay.
void AIOpponentPlayer::UseMovesWithBoosterTargets(std::vector<FoundSolution>& solutions)
{
    SetBoosterTargets(std::exchange(m_boosterTargets, {})); // drops targets that can't score any more
    const GameBoard& board = GameFlow::Instance()->GetGameBoard();
    std::vector<FoundSolution> any, onLetterBonus, onWordBonus;
    for (const FoundSolution& move : solutions) {
        bool usesTarget = false;
        int32_t wordMultiplier = 1;
        for (int32_t i = 0; i < move.GetNumTilesToUse(); ++i) {
            const FoundSolution::MovePair& pair = move.GetMoveAtIndex(i);
            const Ref<ActiveLetterTile> tile(GetPlayerHand().FindActiveLetterTileInHand(pair.m_tileId));
            if (!tile || std::ranges::find(m_boosterTargets, BoosterTargetObject(tile)) == m_boosterTargets.end())
                continue;
            const BoardSquare& square = board.GetSquare(pair.m_x, pair.m_y);
            usesTarget = true;
            any.push_back(move); // once for each target, which makes the move likelier
            if (square.GetLetterMultiplier() >= 2) onLetterBonus.push_back(move);
            wordMultiplier *= square.GetWordMultiplier();
        }
        if (usesTarget && wordMultiplier >= 2) onWordBonus.push_back(move);
    }

    std::vector<FoundSolution> best = std::move(onLetterBonus);
    Debug::Log("VOLATILE L SOLUTIONS  " + std::to_string(best.size()));
    if (best.empty()) {
        best = std::move(onWordBonus);
        Debug::Log("VOLATILE W SOLUTIONS  " + std::to_string(best.size()));
    }
    if (best.empty()) {
        best = any;
        Debug::Log("VOLATILE F SOLUTIONS  " + std::to_string(best.size()));
    }
    if (best.empty()) return;
    if (best.size() <= 9) best.insert(best.end(), any.begin(), any.end()); // too few to choose from
    solutions = m_allSolution = std::move(best);
}
