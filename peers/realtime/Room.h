#pragma once

#include "peers/realtime/ServedClient.h"
#include "peers/realtime/SystemRandom.h"
#include "realtime/connection/ConnectionParameters.h"
#include "realtime/room/RoomTurnLength.h"
#include "realtime/schema/end_state_generated.h"
#include "realtime/schema/match_generated.h"
#include "realtime/schema/room_generated.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

class Tickets;

// A player of a match, with the parameters that the client sent when it looked for a match.
struct MatchPlayer {
    static constexpr int64_t BotId = -1; // the user id of all bots; the other player's device plays for them

    int64_t userId = BotId;
    std::map<std::string, std::string> matchingParameters;
};

struct RoomRules {
    int maxTurns = 10;
    // In milliseconds:
    int64_t turnLength = RoomTurnLength;
    int64_t submitGracePeriod = 3'000;    // the last word may still be on its way when the turn's time is over
    int64_t disconnectTimeout = 90'000;   // a player who has been without a connection for so long has left
    int64_t abandonTimeout = 10'000;      // the same for a player who has gone to another match: see `MarkAbandonedBy`
    int64_t openAfterEnd = 60'000;        // players can still send emotes while they see the last turn and the result
    int64_t closedRoomLifetime = 600'000; // clients that come back late still get the result
    std::function<uint32_t()> random = SystemRandom; // gives the seed of the tile bag
};

// Called for each player, except bots, when their match ends. Rewards the player, and writes the rewards into
// `endState`, which is sent to both players. Texts that stay empty aren't sent.
using RewardFunction = std::function<void(const MatchPlayer& player, EndStateForPlayerProtoT& endState)>;

// One match on the server: passes messages between the players, keeps the states that they share, and ends turns that
// take too long.
class Room {
public:
    // Here and below, `now` is the servers' own clock, in milliseconds.
    Room(std::string id, std::array<MatchPlayer, 2> players, const RoomRules& rules, RewardFunction reward,
         int64_t now);
    ~Room();

    const std::string& GetId() const { return m_id; }
    bool IsOver() const { return m_endedAt != 0; }
    // Returns the current turn, from 1; nothing if the user doesn't play here, or no longer.
    std::optional<int32_t> GetTurnOf(int64_t userId) const;
    // Returns what a client needs to connect as the player with this index, 0 or 1.
    OstrelRTP::ConnectionParameters IssueTicket(int player, Tickets& tickets) const;

    // Notes that the player has asked for another match, or has cancelled. `Update` then ends this match: at once if
    // the player never connected, otherwise after `abandonTimeout` without a connection. Until then the player may come
    // back: the connection may be lost for a moment only, and the request for another match may be an old one.
    void MarkAbandonedBy(int64_t userId);

    // Ends the match, because the server stops: by the current score, or as lost for a player who was connected and now
    // isn't.
    void Finish();

    // Ends turns that take too long, and the match if a player has left. Returns false once the room isn't needed any
    // more.
    bool Update(int64_t now);

private:
    class Member;
    // One of the states that the players share.
    struct ChildState {
        int64_t cacheKey = 0; // another one after each change: clients ignore a state whose key they already have
        std::vector<uint8_t> data;
    };

    void OnConnected(Member& member);
    void OnMessage(Member& member, const OstrelRTP::Message& message);
    void ReadUpdate(const Member& sender, const OstrelRTP::Message& message);
    void ReadGameState(const Member& sender, std::span<const uint8_t> data);

    int64_t GetUserIdOfTurn() const;
    void StartTurn(GameStateProtoT& state) const;
    int64_t ReturnDeadlineOf(const Member& away) const; // a player who is still away then has left the match
    void EndOverdueTurn();
    void EndAndClose(int player, PlayerGameStatusProto status);
    void EndBecauseOf(int player, PlayerGameStatusProto status); // the player has resigned or left
    void EndIfLastTurnPlayed();
    void End();
    std::unique_ptr<EndStateForPlayerProtoT> RewardAndGetResult(int player) const;
    void Reward(const MatchPlayer& player, EndStateForPlayerProtoT& result) const;
    void Close(); // tells the clients to disconnect

    void SetState(const std::string& key, std::vector<uint8_t> data);
    void Publish(const std::string& key, std::vector<uint8_t> data); // sets the state, and sends it to all players
    flatbuffers::Offset<OstrelRTP::StateProto> WriteStates(flatbuffers::FlatBufferBuilder& builder,
                                                           const std::string& onlyKey = {}) const;
    // Returns the content of a message with all states, or with only one.
    std::vector<uint8_t> StateData(const std::string& onlyKey = {}) const;
    void SendToAll(const OstrelRTP::Message& message, const Member* except = nullptr);
    void SendStatus();

    const std::string m_id;
    const std::array<MatchPlayer, 2> m_players;
    const RoomRules m_rules;
    const RewardFunction m_reward;
    std::vector<std::shared_ptr<Member>> m_members; // the one or two players who aren't bots
    GameStateProtoT m_gameState;
    std::map<std::string, ChildState> m_states;
    ChildState m_stateAtTurnStart; // the match's state, before any card was played in this turn
    int64_t m_lastCacheKey = 0;
    int64_t m_now;         // of the latest `Update`
    int64_t m_endedAt = 0; // 0 until the match is over
    bool m_closed = false;
};
