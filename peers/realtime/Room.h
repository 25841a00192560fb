#pragma once

#include "peers/realtime/SystemRandom.h"
#include "peers/realtime/ServedClient.h"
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

// Who plays, and what the client asked for when it looked for a match.
struct MatchPlayer {
    static constexpr int64_t BotId = -1; // played on the other player's device

    int64_t userId = BotId;
    std::map<std::string, std::string> matchingParameters;
};

struct RoomRules {
    int maxTurns = 10;
    // In milliseconds:
    int64_t turnLength = RoomTurnLength;
    int64_t submitGracePeriod = 3'000; // for a device whose clock has run out
    int64_t disconnectTimeout = 90'000;        // without a connection
    int64_t abandonTimeout = 10'000;   // the same for a player who seems to play elsewhere
    int64_t openAfterEnd = 60'000;     // so that the players can send emotes during the last turn and the result
    int64_t closedRoomLifetime = 600'000; // for clients that come back late
    std::function<uint32_t()> random = SystemRandom; // shuffles the tiles
};

// What a player gets for a match. Empty texts are absent.
using RewardFunction = std::function<void(const MatchPlayer& player, EndStateForPlayerProtoT& endState)>;

// One match: the states that its members share, the messages between them, and the turn clock.
class Room {
public:
    // `now` is the server's tick, here and below.
    Room(std::string id, std::array<MatchPlayer, 2> players, const RoomRules& rules, RewardFunction reward, int64_t now);
    ~Room();

    const std::string& GetId() const { return m_id; }
    bool IsOver() const { return m_endedAt != 0; }
    // The current turn, from 1. None if the player doesn't play here (any more).
    std::optional<int32_t> GetTurnOf(int64_t userId) const;
    // What a client needs to join as this player.
    OstrelRTP::ConnectionParameters IssueTicket(int player, Tickets& tickets) const;

    // The player plays elsewhere, or not at all. A player who has been here is still waited for a little: they may only
    // have lost their connection, and the request may be an old one. Only takes note, as the backend calls it.
    void MarkAbandonedBy(int64_t userId);

    // Ends the match by its current score, because the server stops and no player could come back.
    void Finish();

    // Ends overdue turns, takes out players who have left. False when the room isn't needed any more.
    bool Update(int64_t now);

private:
    class Member;
    struct ChildState {
        int64_t cacheKey = 0;
        std::vector<uint8_t> data;
    };

    void OnConnected(Member& member);
    void OnMessage(Member& member, const OstrelRTP::Message& message);
    void ReadUpdate(const Member& sender, const OstrelRTP::Message& message);
    void ReadGameState(const Member& sender, std::span<const uint8_t> data);

    int64_t PlayerOfTurn() const;
    void StartTurn(GameStateProtoT& state) const;
    int64_t ReturnDeadlineOf(const Member& away) const;
    void EndOverdueTurn();
    void EndAndClose(int player, PlayerGameStatusProto status);
    void EndBecauseOf(int player, PlayerGameStatusProto status);
    void EndIfLastTurnPlayed();
    void End();
    std::unique_ptr<EndStateForPlayerProtoT> ResultOf(int player) const;
    void Reward(const MatchPlayer& player, EndStateForPlayerProtoT& result) const;
    void Close();

    void SetState(const std::string& key, std::vector<uint8_t> data);
    void Publish(const std::string& key, std::vector<uint8_t> data);
    flatbuffers::Offset<OstrelRTP::StateProto> WriteStates(flatbuffers::FlatBufferBuilder& builder,
                                                           const std::string& onlyKey = {}) const;
    std::vector<uint8_t> StateData(const std::string& onlyKey = {}) const;
    void SendToAll(const OstrelRTP::Message& message, const Member* except = nullptr);
    void SendStatus();

    const std::string m_id;
    const std::array<MatchPlayer, 2> m_players;
    const RoomRules m_rules;
    const RewardFunction m_reward;
    std::vector<std::shared_ptr<Member>> m_members; // without the bot
    GameStateProtoT m_gameState;
    std::map<std::string, ChildState> m_states;
    ChildState m_stateAtTurnStart; // the match as it was then
    int64_t m_lastCacheKey = 0;
    int64_t m_now;
    int64_t m_endedAt = 0;
    bool m_closed = false;
};
