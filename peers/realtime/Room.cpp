#include "peers/realtime/Room.h"

#include "peers/realtime/Tickets.h"
#include "platform/log/Debug.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/room_generated.h"

#include <algorithm>
#include <charconv>

using OstrelRTP::Message;
using OstrelRTP::MessageType;

namespace {

constexpr const char* GameStateKey = "GameState";
constexpr const char* EndStateKey = "EndState";

constexpr size_t MostBoosters = 3;
// The limits keep one player from flooding the other's device. The state of a match takes some ten kilobytes.
constexpr size_t LargestMessage = 128 << 10;
constexpr size_t MostStates = 8;

template <class Object>
std::vector<uint8_t> Pack(const Object& object)
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder, Object::TableType::Pack(builder, &object));
}

std::string Parameter(const MatchPlayer& player, const std::string& name)
{
    const auto found = player.matchingParameters.find(name);
    return found == player.matchingParameters.end() ? std::string() : found->second;
}

// Returns the boosters that the player has chosen: the matching parameter has their names, separated by commas.
std::vector<std::unique_ptr<BoosterProtoT>> Boosters(const MatchPlayer& player)
{
    std::vector<std::unique_ptr<BoosterProtoT>> boosters;
    const std::string names = Parameter(player, "boosters");
    for (size_t start = 0; start < names.size() && boosters.size() < MostBoosters;) {
        const size_t end = std::min(names.find(',', start), names.size());
        auto booster = std::make_unique<BoosterProtoT>();
        booster->Id = static_cast<int32_t>(boosters.size());
        booster->BoosterName = names.substr(start, end - start);
        booster->Seed = -1; // has none yet
        boosters.push_back(std::move(booster));
        start = end + 1;
    }
    return boosters;
}

int32_t TileBackId(const MatchPlayer& player)
{
    const std::string text = Parameter(player, "tileBackId");
    int32_t id = 0;
    std::from_chars(text.data(), text.data() + text.size(), id);
    return id;
}

} // namespace

// A player who isn't a bot.
class Room::Member : public ServedClient {
public:
    Member(Room& room, int player) : player(player), disconnectedAt(room.m_now), m_room(room) {}

    void OnMessage(const Message& message) override { m_room.OnMessage(*this, message); }

    const int player;          // index in `m_players`
    int receivedMessages = 0;  // on all connections so far
    int64_t disconnectedAt;    // when the last connection ended; the room's opening if there was none
    bool wasConnected = false; // also true while connected
    // When the player has asked for another match, or cancelled. Reset by any sign that they do play here.
    std::optional<int64_t> abandonedAt;

protected:
    void OnConnected() override { m_room.OnConnected(*this); }
    void OnDisconnected() override
    {
        disconnectedAt = m_room.m_now;
        m_room.SendStatus();
    }

private:
    Room& m_room;
};

Room::Room(std::string id, std::array<MatchPlayer, 2> players, const RoomRules& rules, RewardFunction reward,
           int64_t now)
    : m_id(std::move(id)), m_players(std::move(players)), m_rules(rules), m_reward(std::move(reward)), m_now(now)
{
    for (int player = 0; player < 2; ++player)
        if (m_players[player].userId != MatchPlayer::BotId)
            m_members.push_back(std::make_shared<Member>(*this, player));
    const MatchPlayer& host = m_players[m_members.front()->player]; // the match is played in the host's language

    m_gameState.CurrentTurnIndex = 1;
    m_gameState.MaxTurns = m_rules.maxTurns;
    m_gameState.TileBagSeed = static_cast<int32_t>(m_rules.random());
    m_gameState.Player1Id = m_players[0].userId;
    m_gameState.Player2Id = m_players[1].userId;
    m_gameState.Player1Status = PlayerGameStatusProto::Active;
    m_gameState.Player2Status = PlayerGameStatusProto::Active;
    m_gameState.Player1Boosters = Boosters(m_players[0]);
    m_gameState.Player2Boosters = Boosters(m_players[1]);
    m_gameState.Player1TileBackId = TileBackId(m_players[0]);
    m_gameState.Player2TileBackId = TileBackId(m_players[1]);
    m_gameState.Language = Parameter(host, "language");
    StartTurn(m_gameState);
    SetState(GameStateKey, Pack(m_gameState));
}

Room::~Room() = default;

OstrelRTP::ConnectionParameters Room::IssueTicket(int player, Tickets& tickets) const
{
    return tickets.Issue(*std::ranges::find(m_members, player, &Member::player));
}

void Room::OnConnected(Member& member)
{
    // To connect again is a sign that the player hasn't abandoned the room. A first connection isn't: it may have been
    // under way already when the player cancelled.
    if (std::exchange(member.wasConnected, true)) member.abandonedAt.reset();
    flatbuffers::FlatBufferBuilder builder;
    const auto states = WriteStates(builder);
    // Tells the client which of its messages have arrived, as at the end of `OnMessage`.
    const auto handle = OstrelRTP::CreateRoomPlayerHandleProto(builder, member.receivedMessages);
    member.Send({MessageType::RoomInitialize,
                 FinishTable(builder, OstrelRTP::CreateRoomInitializeProto(builder, states, handle))});
    if (m_closed) return member.Send({MessageType::RoomClosed, StateData()});
    SendStatus();
}

void Room::OnMessage(Member& member, const Message& message)
{
    ++member.receivedMessages;
    member.abandonedAt.reset();
    try {
        if (message.content.size() > LargestMessage) throw std::runtime_error("it is too long");
        if (message.type == MessageType::StateUpdate)
            ReadUpdate(member, message);
        else if (message.type == MessageType::StateRequest)
            member.Send({MessageType::StateData, StateData()});
        else if (message.type == MessageType::Broadcast)
            SendToAll(message);
        else if (message.type == MessageType::BroadcastOthers)
            SendToAll(message, &member);
    } catch (const std::exception& error) {
        Debug::LogWarning("room " + m_id + ": a message is ignored: " + error.what());
    }
    // Tells the client how many of its messages have arrived. After an interruption it sends only the others again.
    flatbuffers::FlatBufferBuilder builder;
    member.Send({MessageType::RoomPlayerHandle,
                 FinishTable(builder, OstrelRTP::CreateRoomPlayerHandleProto(builder, member.receivedMessages))});
}

void Room::ReadUpdate(const Member& sender, const Message& message)
{
    const auto& update = ReadTable<OstrelRTP::StateProto>(message.content);
    if (!update.ChildStates()) return;
    if (update.ChildStates()->size() > MostStates) throw std::runtime_error("it has too many states");
    for (const OstrelRTP::ChildStateProto* child : *update.ChildStates()) {
        if (IsOver()) return; // the state before this one may have ended the match
        // Clients read a key only up to its first zero byte, so the checks below have to do the same.
        const std::string key = flatbuffers::GetCstring(child->Key());
        std::vector<uint8_t> data;
        if (child->Data()) data.assign(child->Data()->begin(), child->Data()->end());
        if (key == GameStateKey)
            ReadGameState(sender, data);
        else if (key != EndStateKey && // only the room decides the result
                 (m_states.contains(key) || m_states.size() < MostStates))
            Publish(key, std::move(data));
    }
}

// Accepts a new state of the match from the player whose turn it is. That player decides what happens on the board, but
// the room keeps its own values for the turns, the clock and the players.
void Room::ReadGameState(const Member& sender, std::span<const uint8_t> data)
{
    GameStateProtoT state;
    ReadTable<GameStateProto>(data).UnPackTo(&state);

    const auto ownStatus = sender.player == 0 ? state.Player1Status : state.Player2Status;
    if (ownStatus == PlayerGameStatusProto::Resigned) return EndAndClose(sender.player, ownStatus);

    const bool endsTurn = state.Action == GameActionProto::Submit;
    if (!endsTurn && state.Action != GameActionProto::ActivatedBooster) return;
    const int64_t userIdOfTurn = GetUserIdOfTurn();
    // A player's device also plays for the bot.
    const bool isTheirTurn = userIdOfTurn == m_players[sender.player].userId || userIdOfTurn == MatchPlayer::BotId;
    // A state that ends a turn already has the number of the next one.
    const int32_t expectedTurn = m_gameState.CurrentTurnIndex + (endsTurn ? 1 : 0);
    if (!isTheirTurn || state.CurrentTurnIndex != expectedTurn) return;

    state.Sender = userIdOfTurn;
    state.MaxTurns = m_gameState.MaxTurns;
    state.TileBagSeed = m_gameState.TileBagSeed;
    state.Player1Id = m_gameState.Player1Id;
    state.Player2Id = m_gameState.Player2Id;
    state.Player1Status = m_gameState.Player1Status;
    state.Player2Status = m_gameState.Player2Status;
    state.Language = m_gameState.Language;
    state.CurrentTurnStartedAtTick = m_gameState.CurrentTurnStartedAtTick;
    // A booster may give the player more time, but no turn takes more than three times as long as usual.
    state.CurrentTurnWillEndAtTick = std::clamp(state.CurrentTurnWillEndAtTick, m_gameState.CurrentTurnWillEndAtTick,
                                                state.CurrentTurnStartedAtTick + 3 * m_rules.turnLength);
    m_gameState = std::move(state);
    if (endsTurn) StartTurn(m_gameState); // otherwise a booster was played, and the turn goes on
    Publish(GameStateKey, Pack(m_gameState));
    EndIfLastTurnPlayed();
}

void Room::StartTurn(GameStateProtoT& state) const
{
    state.CurrentTurnStartedAtTick = m_now;
    state.CurrentTurnWillEndAtTick = m_now + m_rules.turnLength;

    // When a turn begins, the players' devices melt ice and burn tiles. The room learns of it from the state that is
    // submitted at the turn's end. If a turn wasn't submitted, the room itself removes that ice and these tiles here.
    // `BlockedUntil` and `BurnsAt` are turns, counted from 0, unlike `CurrentTurnIndex`; 0 and -1 stand for no turn.
    const auto hasPassed = [&](int32_t turn) { return turn > 0 && turn < state.CurrentTurnIndex - 1; };
    for (const auto& square : state.BoardLayout)
        if (hasPassed(square->BlockedUntil)) square->Blocked = square->BlockedUntil = 0;
    for (auto* hand : {&state.Player1Hand, &state.Player2Hand})
        std::erase_if(*hand, [&](const auto& tile) { return hasPassed(tile->BurnsAt); });
}

std::optional<int32_t> Room::GetTurnOf(int64_t userId) const
{
    const bool plays = (m_players[0].userId == userId && m_gameState.Player1Status == PlayerGameStatusProto::Active) ||
                       (m_players[1].userId == userId && m_gameState.Player2Status == PlayerGameStatusProto::Active);
    return plays && !IsOver() ? std::optional(m_gameState.CurrentTurnIndex) : std::nullopt;
}

void Room::MarkAbandonedBy(int64_t userId)
{
    for (const auto& member : m_members)
        if (m_players[member->player].userId == userId) member->abandonedAt = m_now;
}

void Room::Finish()
{
    for (const auto& member : m_members)
        if (!IsOver() && member->wasConnected && !member->IsConnected())
            EndAndClose(member->player, PlayerGameStatusProto::Left);
    if (!IsOver()) End();
    Close();
}

bool Room::Update(int64_t now)
{
    m_now = now;
    for (const auto& member : m_members) {
        if (IsOver() || member->IsConnected()) continue;
        if (member->abandonedAt && !member->wasConnected)
            // The room stays open, since the opponent may still be about to connect.
            EndBecauseOf(member->player, PlayerGameStatusProto::Resigned);
        else if (now > ReturnDeadlineOf(*member))
            EndAndClose(member->player, PlayerGameStatusProto::Left);
    }
    if (!IsOver() && now > m_gameState.CurrentTurnWillEndAtTick + m_rules.submitGracePeriod) EndOverdueTurn();
    if (IsOver() && now > m_endedAt + m_rules.openAfterEnd) Close();
    return !IsOver() || now < m_endedAt + m_rules.closedRoomLifetime;
}

int64_t Room::ReturnDeadlineOf(const Member& away) const
{
    const auto& abandonedAt = away.abandonedAt;
    // If the connection lasted for long after the player had asked for another match, the player went on playing here,
    // and gets the usual time. A shorter delay proves nothing: the server may notice late that a connection is lost.
    if (!abandonedAt || away.disconnectedAt > *abandonedAt + m_rules.abandonTimeout)
        return away.disconnectedAt + m_rules.disconnectTimeout;
    return std::max(away.disconnectedAt, *abandonedAt) + m_rules.abandonTimeout;
}

void Room::EndOverdueTurn()
{
    m_gameState.Action = GameActionProto::ServerSubmitTurn;
    m_gameState.Sender = GetUserIdOfTurn();
    ++m_gameState.CurrentTurnIndex;
    StartTurn(m_gameState);
    Publish(GameStateKey, Pack(m_gameState));
    EndIfLastTurnPlayed();
}

void Room::EndAndClose(int player, PlayerGameStatusProto status)
{
    EndBecauseOf(player, status);
    Close();
}

void Room::EndBecauseOf(int player, PlayerGameStatusProto status)
{
    (player == 0 ? m_gameState.Player1Status : m_gameState.Player2Status) = status;
    Publish(GameStateKey, Pack(m_gameState));
    End();
}

void Room::EndIfLastTurnPlayed()
{
    if (m_gameState.CurrentTurnIndex > m_gameState.MaxTurns) End();
}

void Room::End()
{
    m_endedAt = m_now;
    EndStateProtoT result;
    result.Player1EndState = RewardAndGetResult(0);
    result.Player2EndState = RewardAndGetResult(1);
    Publish(EndStateKey, Pack(result));
}

std::unique_ptr<EndStateForPlayerProtoT> Room::RewardAndGetResult(int player) const
{
    const std::array statuses{m_gameState.Player1Status, m_gameState.Player2Status};
    const std::array scores{m_gameState.Player1Score, m_gameState.Player2Score};
    const int other = 1 - player;
    auto result = std::make_unique<EndStateForPlayerProtoT>();
    if (statuses[player] == PlayerGameStatusProto::Resigned)
        result->Status = PlayerEndGameStatusProto::Resigned;
    else if (statuses[player] == PlayerGameStatusProto::Left)
        result->Status = PlayerEndGameStatusProto::Left;
    else if (statuses[other] != PlayerGameStatusProto::Active || scores[player] > scores[other])
        result->Status = PlayerEndGameStatusProto::Won;
    else
        result->Status =
            scores[player] == scores[other] ? PlayerEndGameStatusProto::Draw : PlayerEndGameStatusProto::Lost;
    Reward(m_players[player], *result);
    return result;
}

void Room::Reward(const MatchPlayer& player, EndStateForPlayerProtoT& result) const
{
    if (!m_reward || player.userId == MatchPlayer::BotId) return;
    try {
        m_reward(player, result);
    } catch (const std::exception& error) { // the match ends all the same
        Debug::LogException(error);
    }
}

void Room::Close()
{
    if (std::exchange(m_closed, true)) return;
    SendToAll({MessageType::RoomClosed, StateData()});
}

void Room::SetState(const std::string& key, std::vector<uint8_t> data)
{
    m_states[key] = {++m_lastCacheKey, std::move(data)};
    // A played card changes the state, but not the one that the turn has started with.
    if (key == GameStateKey && m_gameState.Action != GameActionProto::ActivatedBooster)
        m_stateAtTurnStart = m_states[key];
}

void Room::Publish(const std::string& key, std::vector<uint8_t> data)
{
    SetState(key, std::move(data));
    SendToAll({MessageType::StateData, StateData(key)});
}

// Writes all states, or only the one with the key `onlyKey`. If cards were played in this turn, all states begin with
// the match as it was at the turn's start: a client that was away then sees the cards played one after the other.
flatbuffers::Offset<OstrelRTP::StateProto> Room::WriteStates(flatbuffers::FlatBufferBuilder& builder,
                                                             const std::string& onlyKey) const
{
    std::vector<flatbuffers::Offset<OstrelRTP::ChildStateProto>> children;
    const auto add = [&](const std::string& key, const ChildState& state) {
        children.push_back(OstrelRTP::CreateChildStateProtoDirect(builder, key.c_str(), state.cacheKey, &state.data));
    };
    const bool wereCardsPlayed = m_stateAtTurnStart.cacheKey != m_states.at(GameStateKey).cacheKey;
    if (onlyKey.empty() && wereCardsPlayed && !IsOver()) add(GameStateKey, m_stateAtTurnStart);
    for (const auto& [key, state] : m_states)
        if (onlyKey.empty() || key == onlyKey) add(key, state);
    return OstrelRTP::CreateStateProtoDirect(builder, &children);
}

std::vector<uint8_t> Room::StateData(const std::string& onlyKey) const
{
    flatbuffers::FlatBufferBuilder builder;
    return FinishTable(builder, WriteStates(builder, onlyKey));
}

void Room::SendToAll(const Message& message, const Member* except)
{
    for (const auto& member : m_members)
        if (member.get() != except) member->Send(message);
}

void Room::SendStatus()
{
    using Status = OstrelRTP::PlayerConnectionStatusProto;
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<OstrelRTP::PlayerStatusProto>> players;
    for (const auto& member : m_members) {
        const std::string id = std::to_string(m_players[member->player].userId);
        const Status status = member->IsConnected()  ? Status::Connected
                              : member->wasConnected ? Status::Disconnected
                                                     : Status::NotYetConnected;
        players.push_back(OstrelRTP::CreatePlayerStatusProtoDirect(builder, id.c_str(), status, member->GetLatency()));
    }
    const auto status = OstrelRTP::CreateRoomStatusProtoDirect(builder, m_id.c_str(), &players);
    SendToAll({MessageType::RoomStatus, FinishTable(builder, status)});
}

int64_t Room::GetUserIdOfTurn() const { return m_players[(m_gameState.CurrentTurnIndex - 1) % 2].userId; }
