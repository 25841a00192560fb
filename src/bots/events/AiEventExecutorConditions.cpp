#include "boosters/cards/BoosterCardManager.h"
#include "bots/events/AiEventExecutor.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/objects/Random.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/CommonHelper.h"
#include "words/Letters.h"

#include <cstdlib>

namespace {

using BoosterCheck = bool (BoosterCardManager::*)(const Booster&) const;

bool CheckBooster(const GamePlayer& player, BoosterCheck check, const std::string& booster)
{
    const auto definition = BoosterLoader::Instance()->GetBoosterWithName(booster);
    return definition && (BoosterCardManager::Of(player).*check)(*definition);
}

} // namespace

// Returns a number that the script has stored under this name, or 0.
int32_t AiEventExecutor::GetDictionaryValue(const std::string& key) const
{
    const auto found = m_valueDictionary.find(key);
    return found == m_valueDictionary.end() ? 0 : found->second;
}

// In the tutorial, the word must also lie on the ghost tiles, which show the letters that the player should lay.
bool AiEventExecutor::IsValidWordOnBoard() const
{
    const GameFlow& match = *GameFlow::Instance();
    const GameBoard& board = match.GetGameBoard();
    if (!board.VerifyAndScoreCurrentPlacement().IsValid()) return false;
    return !CommonHelper::IsTutorial() || !match.IsGameAgainstAI() ||
           board.VerifyTilesPlacedOnGhost(board.FindPlayedSquares());
}

// `value`: the emote or the booster that has triggered the event, if any.
bool AiEventExecutor::CheckCondition(const AICondition& condition, const std::string& value) const
{
    using enum AIScript::Condition;
    GameFlow& match = *GameFlow::Instance();
    const int32_t wanted = condition.m_value;
    const std::string& name = condition.m_stringValue;

    const auto placement = [&] { return match.GetGameBoard().VerifyAndScoreCurrentPlacement(); };
    const Turn* turn = match.GetCurrentTurn();
    const TurnTimer& clock = match.GetTurnTimer();
    const GamePlayer& player = match.GetLocalPlayer();
    const GamePlayer& bot = match.GetOpponentPlayer();
    const int32_t botsLead = bot.GetScore() - player.GetScore();
    const std::vector<Turn>& turnsToRun = match.GetGameState().m_turnsToRun;
    const bool playerMovesLast = !turnsToRun.empty() && turnsToRun.back().m_playerId == player.GetUserId();

    // Whether "above" and "below" include the value itself differs from one condition to the next.
    switch (condition.m_condition) {
    case CurrentWordScoreAbove:
        return placement().GetScore() >= wanted;
    case CurrentWordScoreBelow:
        return placement().GetScore() < wanted;
    case CurrentWordLengthAbove: {
        const MoveResult move = placement();
        return move.IsValid() && std::ssize(Letters::FromText(move.GetWord())) >= wanted;
    }
    case ValidWordOnBoard:
        return IsValidWordOnBoard();
    case NoValidWordOnBoard: // a word beside the tutorial's ghost tiles is valid here, but not in `ValidWordOnBoard`
        return !placement().IsValid();

    case PlayerTurn:
        return turn && match.IsLocalPlayersTurn();
    case AITurn:
        return turn && !match.IsLocalPlayersTurn();
    case TurnNumber:
        return turn && turn->m_index + 1 == wanted;
    case TurnNumberAbove:
        return turn && turn->m_index + 1 >= wanted;
    case TurnFilter: // `wanted` has a bit for each turn, the lowest for the first
        return turn && static_cast<int32_t>(static_cast<uint32_t>(wanted) & (1u << (turn->m_index % 32))) > 0;
    case AIStarted: // whoever starts doesn't have the last turn
        return playerMovesLast;
    case PlayerStarted:
        return !playerMovesLast;

    // Scripts name a card of the bot in `m_boosterValue`, but one of the player in `m_stringValue`.
    case AIBoosterIsActivated:
        return CheckBooster(bot, &BoosterCardManager::IsBoosterActivated, condition.m_boosterValue);
    case AIBoosterIsNotActivated: // the card is neither played nor locked
        return !CheckBooster(bot, &BoosterCardManager::IsBoosterActivated, condition.m_boosterValue) &&
               !CheckBooster(bot, &BoosterCardManager::IsBoosterLocked, condition.m_boosterValue);
    case PlayerBoosterActivated:
        return CheckBooster(player, &BoosterCardManager::IsBoosterActivated, name);
    case PlayerBoosterNotActivated:
        return !CheckBooster(player, &BoosterCardManager::IsBoosterActivated, name);

    case TimeBelow:
        return clock.IsCountDownRunning() && clock.GetCountDown() <= static_cast<float>(wanted);
    case TimeAbove:
        return clock.IsCountDownRunning() && clock.GetCountDown() > static_cast<float>(wanted);

    case AIAhead:
        return botsLead > 0;
    case PlayerAhead:
        return botsLead < 0;
    case ScoreDiffBetweenPlayersBelow:
        return std::abs(botsLead) <= wanted;
    case ScoreDiffBetweenPlayersAbove:
        return std::abs(botsLead) > wanted;

    case EmoteEquals:
    case ExecutedBoosterEquals:
        return !name.empty() && name == value;
    case Random:
        return ::Random::Range(0, 100) < wanted;
    case CurrentRunningActionHasEventId: // scripts write the event's id plus 1
        return m_eventExecuting && m_eventExecuting->m_id == wanted - 1;
    case ValueAbove:
        return GetDictionaryValue(name) > wanted;
    case ValueBelow:
        return GetDictionaryValue(name) < wanted;
    case ValueEquals:
        return GetDictionaryValue(name) == wanted;

    case PlayerLastWordScoreAbove: // not supported: never holds
        return false;
    }
    return false;
}
