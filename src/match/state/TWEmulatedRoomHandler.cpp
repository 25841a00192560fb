/*
 * Plays the part of the server in a match against a bot. The constructor gathers seed, players,
 * boosters, board and tile bag into the first state and stores it under the key of the match's
 * state. Each update processed under that key is read, given new turn times and written out again,
 * while those under other keys pass unchanged.
 */
#include "match/state/TWEmulatedRoomHandler.h"

#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "match/state/GameState.h"
#include "match/tiles/TileBag.h"
#include "platform/objects/Random.h"
#include "realtime/room/RoomTurnLength.h"
#include "realtime/schema/match_generated.h"
#include "services/boosters/Booster.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/UserMethods.h"
#include "ui/texts/LanguageSelection.h"

#include <limits>

namespace {

int32_t RandomSeed() { return Random::Range(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()); }

} // namespace

TWEmulatedRoomHandler::TWEmulatedRoomHandler(int32_t turns, const std::array<Ref<GamePlayer>, 2>& playersInOrder)
{
    const GameFlow& match = *GameFlow::Instance();
    const Language language = LanguageSelection::GetAppLanguage();
    const AIBehaviour& bot = AIBehaviourManager::Instance()->GetSelectedAIBehaviour();
    // Whoever isn't the local player gets the bot's id, not that of the `GamePlayer`.
    const auto idOf = [](const GamePlayer& player) {
        return player.IsLocalPlayer() ? player.GetUserId() : AIBehaviour::UserId;
    };

    GameState state;
    state.m_tileBagSeed = bot.GetTileBagSeedForLanguage(language);
    constexpr int32_t NoSeed = -1; // any seed will do
    if (state.m_tileBagSeed == NoSeed) state.m_tileBagSeed = RandomSeed();
    state.m_maxTurns = turns;
    state.m_player1Status = state.m_player2Status = PlayerGameStatusProto::Active;
    state.player1Id = idOf(*playersInOrder[0]);
    state.player2Id = idOf(*playersInOrder[1]);
    state.m_boardLayout = match.GetGameBoard().GetBoardState();
    state.language = NameOf(language);

    // The bot's state is a copy, the player's a reference. Both are named variables because
    // `GetBoostersForUser` takes a reference that isn't const.
    TWUserState botState = bot.GetAITarnwickPlayerState();
    TWUserState& playerState = UserMethods::PlayerState();
    const bool playerBegins = playersInOrder[0]->IsLocalPlayer();
    // Ordered by who begins, like `player1Id` and `player2Id` above, so that boosters and tile
    // backs go to the right player.
    TWUserState& first = playerBegins ? playerState : botState;
    TWUserState& second = playerBegins ? botState : playerState;
    state.m_player1Boosters = GetBoostersForUser(first);
    state.m_player2Boosters = GetBoostersForUser(second);
    state.m_player1TileBackId = first.TileBackId;
    state.m_player2TileBackId = second.TileBackId;

    // Alternates as `GameState::FromBytes` does. The list must be full, because `ToBytes` counts
    // it: 20 entries of 20 give turn 1, whereas an empty list would give 21, the end of the match.
    for (int32_t i = 0; i < turns; ++i)
        state.m_turnsToRun.emplace_back(i, i % 2 == 0 ? state.player1Id : state.player2Id);
    state.m_tileBagFromServer = match.GetTileBag().GetTilesInBag();
    UpdateStateQuietly(GameState::GetGameStateId(), state); // `GameFlow` reads the first state by itself
}

std::vector<std::shared_ptr<ExecutableBooster>> TWEmulatedRoomHandler::GetBoostersForUser(TWUserState& userState)
{
    std::vector<std::shared_ptr<ExecutableBooster>> records;
    for (const auto& booster : userState.ConvertedSelectedBoosters()) {
        auto record = std::make_shared<ExecutableBooster>();
        // The position in the list: 0, 1, 2 and so on. Ids are distinct within one player's
        // boosters but repeat between the two players.
        record->m_id = static_cast<int32_t>(records.size());
        record->m_boosterName = booster->boosterInternalName;
        record->m_seed = RandomSeed();
        records.push_back(std::move(record));
    }
    return records;
}

std::vector<uint8_t> TWEmulatedRoomHandler::ProcessStateUpdate(const std::string& stateKey,
                                                               std::vector<uint8_t> stateBytes)
{
    if (stateKey != GameState::GetGameStateId()) return stateBytes;
    GameState state;
    // Throws for a state that `FromBytes` refuses, so no bytes are returned for it.
    state.FromBytes(stateBytes);
    // `TurnTimer` reads these times only when a turn begins, so states that are sent during the turn don't prolong it.
    state.m_currentTurnStatedAtTick = GetCurrentRoomTime();
    // Replaces the end that the sender wrote. It builds on the stored start instead of asking the
    // clock again, so the turn lasts exactly `RoomTurnLength`.
    state.m_currentTurnWillEndAtTick = state.m_currentTurnStatedAtTick + RoomTurnLength;
    return state.ToBytes();
}
