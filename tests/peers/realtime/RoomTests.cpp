#include "peers/realtime/RealtimeServers.h"
#include "realtime/room/RoomServerInfoModel.h"
#include "realtime/schema/Tables.h"

#include <gtest/gtest.h>

#include <algorithm>

using OstrelRTP::Message;
using OstrelRTP::MessageType;

namespace {

struct Link : ClientLink {
    void Send(const Message& message) override { received.push_back(message); }
    void Close() override { isClosed = true; }
    int GetLatency() const override { return 0; }
    std::vector<Message> received;
    bool isClosed = false;
};

// A client that reads and writes the servers' messages by hand.
class Client {
public:
    Client() = default;
    Client(const Tickets& tickets, const OstrelRTP::ConnectionParameters& parameters)
        : m_served(tickets.Find(parameters.GetInitPayload())->client)
    {
        Reconnect();
    }
    void Reconnect() { m_served.lock()->Connect(m_link = std::make_shared<Link>()); }
    void Disconnect() { m_served.lock()->Disconnect(*m_link); }
    bool IsClosed() const { return m_link->isClosed; }

    std::vector<Message> Take() { return std::exchange(m_link->received, {}); }
    std::vector<MessageType> TakeTypes()
    {
        std::vector<MessageType> types;
        for (const Message& message : Take())
            types.push_back(message.type);
        return types;
    }
    // The latest of that key; the other messages are dropped.
    template <class Table>
    std::unique_ptr<typename Table::NativeTableType> TakeState(const std::string& key)
    {
        std::unique_ptr<typename Table::NativeTableType> state;
        for (const Message& message : Take()) {
            const OstrelRTP::StateProto* states = nullptr;
            if (message.type == MessageType::StateData || message.type == MessageType::RoomClosed)
                states = &ReadTable<OstrelRTP::StateProto>(message.content);
            if (message.type == MessageType::RoomInitialize)
                states = ReadTable<OstrelRTP::RoomInitializeProto>(message.content).CurrentState();
            if (!states) continue;
            for (const auto* child : *states->ChildStates()) {
                EXPECT_NE(child->CacheKey(), 0);
                const std::vector<uint8_t> data(child->Data()->begin(), child->Data()->end());
                if (child->Key()->str() == key) state.reset(ReadTable<Table>(data).UnPack());
            }
        }
        return state;
    }
    std::unique_ptr<GameStateProtoT> TakeGame() { return TakeState<GameStateProto>("GameState"); }

    void Send(MessageType type, std::vector<uint8_t> content = {}) { m_served.lock()->OnMessage({type, content}); }
    void Update(const GameStateProtoT& game, const std::string& key = "GameState", size_t times = 1)
    {
        flatbuffers::FlatBufferBuilder inner;
        const auto data = FinishTable(inner, GameStateProto::Pack(inner, &game));
        flatbuffers::FlatBufferBuilder builder;
        const auto name = builder.CreateString(key); // with whatever bytes it has
        const auto bytes = builder.CreateVector(data);
        const std::vector children(times, OstrelRTP::CreateChildStateProto(builder, name, 0, bytes));
        Send(MessageType::StateUpdate, FinishTable(builder, OstrelRTP::CreateStateProtoDirect(builder, &children)));
    }
    void Submit(GameStateProtoT game, int score)
    {
        game.Action = GameActionProto::Submit;
        (game.CurrentTurnIndex++ % 2 == 1 ? game.Player1Score : game.Player2Score) += score;
        Update(game);
    }

private:
    std::weak_ptr<ServedClient> m_served;
    std::shared_ptr<Link> m_link;
};

class RoomTest : public testing::Test {
protected:
    static constexpr int64_t Start = 5000;

    RoomTest()
        : room(servers.rooms.Open(
              {MatchPlayer{7, {{"boosters", "freeze,bomb"}, {"tileBackId", "4"}, {"language", "sv"}}},
               MatchPlayer{8, {}}},
              Start))
    {
        first = Client(servers.tickets, room->IssueTicket(0, servers.tickets));
        second = Client(servers.tickets, room->IssueTicket(1, servers.tickets));
    }

    std::mutex lock;
    RealtimeServers servers{lock, {.maxTurns = 2}};
    std::shared_ptr<Room> room;
    Client first, second;
};

} // namespace

TEST_F(RoomTest, StartsWithWhatThePlayersBring)
{
    const std::vector<Message> messages = first.Take();
    ASSERT_EQ(messages.at(0).type, MessageType::RoomInitialize) << "anything else first ends the client's match";
    first.Reconnect();
    const auto game = first.TakeGame();
    EXPECT_EQ(game->CurrentTurnIndex, 1);
    EXPECT_EQ(game->Player1Id, 7);
    EXPECT_EQ(game->Player2Id, 8);
    EXPECT_EQ(game->Language, "sv");
    EXPECT_EQ(game->Player1TileBackId, 4);
    EXPECT_EQ(game->Player1Status, PlayerGameStatusProto::Active);
    EXPECT_EQ(game->CurrentTurnWillEndAtTick - game->CurrentTurnStartedAtTick, 90'000);
    ASSERT_EQ(game->Player1Boosters.size(), 2u);
    EXPECT_EQ(game->Player1Boosters[1]->BoosterName, "bomb");
    EXPECT_EQ(game->Player1Boosters[1]->Id, 1);
    EXPECT_EQ(game->Player1Boosters[1]->Seed, -1);
    EXPECT_TRUE(game->Player2Boosters.empty());
}

TEST_F(RoomTest, OnlyThePlayerOfTheTurnMovesOn)
{
    const auto start = first.TakeGame();
    second.Submit(*start, 50);
    EXPECT_FALSE(first.TakeGame()) << "it isn't their turn";

    servers.Update(Start + 1000);
    GameStateProtoT cheat = *start;
    cheat.Player2Id = 99;
    cheat.MaxTurns = 100;
    cheat.Sender = 8;
    first.Submit(cheat, 10);
    const auto next = second.TakeGame();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->CurrentTurnIndex, 2);
    EXPECT_EQ(next->Player1Score, 10);
    EXPECT_EQ(next->Player2Id, 8);
    EXPECT_EQ(next->MaxTurns, 2);
    EXPECT_EQ(next->Sender, 7);
    EXPECT_EQ(next->CurrentTurnStartedAtTick, Start + 1000);
    EXPECT_EQ(next->CurrentTurnWillEndAtTick, Start + 91'000);
    EXPECT_TRUE(first.TakeGame()) << "the sender hears it too";

    GameStateProtoT booster = *next;
    booster.Action = GameActionProto::ActivatedBooster;
    booster.CurrentTurnWillEndAtTick += 5000;
    servers.Update(Start + 2000);
    second.Update(booster);
    EXPECT_EQ(first.TakeGame()->CurrentTurnWillEndAtTick, Start + 96'000) << "a freeze moves the end of the turn";

    second.Submit(*next, 20);
    EXPECT_EQ(first.TakeState<EndStateProto>("EndState")->Player1EndState->Status, PlayerEndGameStatusProto::Lost);
    second.Take();
    servers.Update(Start + 60'000);
    EXPECT_TRUE(second.Take().empty()) << "the players still talk about the result";
    servers.Update(Start + 63'000);
    EXPECT_EQ(second.TakeTypes(), std::vector{MessageType::RoomClosed});

    second.Reconnect();
    EXPECT_EQ(second.TakeTypes(), (std::vector{MessageType::RoomInitialize, MessageType::RoomClosed}));
}

TEST_F(RoomTest, EndsTurnsThatTakeTooLong)
{
    servers.Update(Start + 93'000);
    EXPECT_TRUE(first.TakeGame()->Action == GameActionProto::DoNotUse) << "the last word may be on its way";
    servers.Update(Start + 93'001);
    const auto next = first.TakeGame();
    EXPECT_EQ(next->Action, GameActionProto::ServerSubmitTurn);
    EXPECT_EQ(next->CurrentTurnIndex, 2);
    EXPECT_EQ(next->Sender, 7);
    EXPECT_EQ(next->CurrentTurnWillEndAtTick, Start + 183'001);

    GameStateProtoT late = *next;
    late.CurrentTurnIndex = 1;
    first.Submit(late, 30);
    EXPECT_FALSE(second.TakeGame()->Player1Score) << "too late";
}

TEST_F(RoomTest, AnswersEachMessageWithItsCountAndRelaysBroadcasts)
{
    first.Take();
    second.Take();
    first.Send(MessageType::Broadcast, {1});
    first.Send(MessageType::BroadcastOthers, {2});
    using enum MessageType;
    EXPECT_EQ(first.TakeTypes(), (std::vector{Broadcast, RoomPlayerHandle, RoomPlayerHandle}));
    EXPECT_EQ(second.TakeTypes(), (std::vector{Broadcast, BroadcastOthers}));
    for (const auto type : {StateUpdate, StateData, static_cast<MessageType>(999)})
        first.Send(type, {1, 2, 3});
    const auto last = first.Take().back();
    EXPECT_EQ(ReadTable<OstrelRTP::RoomPlayerHandleProto>(last.content).ReceivedMessages(), 5) << "garbage counts too";
    first.Update({}, "EndState");
    first.Update({}, "own");
    EXPECT_FALSE(second.TakeState<EndStateProto>("EndState")) << "the result is the room's";
    first.Reconnect();
    EXPECT_TRUE(first.TakeState<GameStateProto>("own"));
}

TEST_F(RoomTest, NobodyFillsItForTheOther)
{
    const std::string commas(20'000, ',');
    const auto crowded = servers.rooms.Open({MatchPlayer{7, {{"boosters", commas}}}, MatchPlayer{8, {}}}, Start);
    EXPECT_EQ(Client(servers.tickets, crowded->IssueTicket(1, servers.tickets)).TakeGame()->Player1Boosters.size(), 3u);

    const auto game = second.TakeGame();
    for (const char* room : {"EndState", "GameState"}) // others read a name up to its first zero byte
        first.Update({}, std::string(room) + '\0');
    first.Update({}, "twice", 10'000);
    for (int i = 0; i < 1000; ++i)
        first.Update({}, "mine " + std::to_string(i));
    GameStateProtoT endless = *game;
    endless.Language = std::string(500'000, 'x');
    first.Update(endless, "mine 0");
    first.Send(MessageType::BroadcastOthers, std::vector<uint8_t>(500'000));
    EXPECT_LT(second.Take().size(), 20u);

    second.Reconnect();
    const std::vector<Message> messages = second.Take();
    const auto* states =
        ReadTable<OstrelRTP::RoomInitializeProto>(messages.at(0).content).CurrentState()->ChildStates();
    EXPECT_LT(messages[0].content.size(), 10'000u);
    EXPECT_GT(states->size(), 3u) << "a later version may send new ones";
    EXPECT_EQ(std::ranges::count(*states, "EndState", [](const auto* state) { return state->Key()->str(); }), 0);
    first.Submit(*game, 10);
    EXPECT_EQ(second.TakeGame()->Player1Score, 10) << "the match goes on";
}

TEST_F(RoomTest, PlayersWhoResignOrStayAwayLose)
{
    auto game = second.TakeGame();
    game->Player2Status = PlayerGameStatusProto::Resigned;
    second.Update(*game, "GameState", 2);
    using enum MessageType;
    EXPECT_EQ(second.TakeTypes(), (std::vector{StateData, StateData, RoomClosed, RoomPlayerHandle})) << "one end";
    const auto result = first.TakeState<EndStateProto>("EndState");
    EXPECT_EQ(result->Player1EndState->Status, PlayerEndGameStatusProto::Won);
    EXPECT_EQ(result->Player2EndState->Status, PlayerEndGameStatusProto::Resigned);

    const auto other = servers.rooms.Open({MatchPlayer{7, {}}, MatchPlayer{8, {}}}, Start);
    Client staying(servers.tickets, other->IssueTicket(0, servers.tickets));
    Client leaving(servers.tickets, other->IssueTicket(1, servers.tickets));
    servers.Update(Start + 1000);
    leaving.Disconnect();
    servers.Update(Start + 80'000);
    leaving.Reconnect();
    leaving.Disconnect();
    servers.Update(Start + 160'000);
    EXPECT_FALSE(staying.TakeState<EndStateProto>("EndState"));
    servers.Update(Start + 171'000);
    EXPECT_EQ(staying.TakeState<EndStateProto>("EndState")->Player2EndState->Status, PlayerEndGameStatusProto::Left);
}

// Matches end by the score, unless a player was away, who can't come back.
TEST_F(RoomTest, EndsWithTheServers)
{
    using enum PlayerEndGameStatusProto;
    enum Presence { NobodyCame, OneCame, BothAreThere, OneIsAway };
    for (const Presence presence : {NobodyCame, OneCame, BothAreThere, OneIsAway}) {
        int rewards = 0;
        RealtimeServers ending(lock, {}, {}, [&](const MatchPlayer&, const EndStateForPlayerProtoT&) { ++rewards; });
        const auto match = ending.rooms.Open({MatchPlayer{7, {}}, MatchPlayer{8, {}}}, Start);
        const auto enter = [&](int player) {
            return Client(ending.tickets, match->IssueTicket(player, ending.tickets));
        };
        Client staying = presence == NobodyCame ? Client() : enter(0);
        Client other = presence < BothAreThere ? Client() : enter(1);
        if (presence >= BothAreThere) staying.Submit(*staying.TakeGame(), 10);
        if (presence >= BothAreThere) other.Submit(*other.TakeGame(), 20);
        if (presence == OneIsAway) other.Disconnect();
        ending.rooms.Finish();
        ending.Update(Start + 1000);
        EXPECT_EQ(rewards, 2) << presence;
        if (presence == NobodyCame) staying = enter(0); // just in time
        const auto result = staying.TakeState<EndStateProto>("EndState");
        ASSERT_TRUE(result) << presence;
        EXPECT_EQ(result->Player1EndState->Status, presence < BothAreThere    ? Draw
                                                   : presence == BothAreThere ? Lost
                                                                              : Won);
    }
}

namespace {

class MatchServerTest : public testing::Test {
protected:
    Client Find(int64_t userId, const std::string& language)
    {
        return Client(servers.tickets, servers.matches.FindMatch({userId, {{"language", language}}}, "game"));
    }
    Client Challenge(int64_t userId, int64_t friendId)
    {
        return Client(servers.tickets, servers.matches.Challenge({userId, {}}, {userId, friendId, "game", "en"}));
    }
    Client Accept(int64_t userId, int64_t friendId)
    {
        return Client(servers.tickets, servers.matches.Accept({userId, {}}, friendId).value());
    }
    static std::string OpponentOf(Client& client)
    {
        const std::vector<Message> messages = client.Take();
        if (messages.empty()) return {};
        if (messages[0].type != MessageType::MatchFound) return EnumeratorName(messages[0].type);
        return messages[0].ParseJsonContent<OstrelRTP::RoomServerInfoModel>().opponentId;
    }
    Client Enter(Client& client)
    {
        const auto room = client.Take().at(0).ParseJsonContent<OstrelRTP::RoomServerInfoModel>();
        return Client(servers.tickets, room.connectionParameters);
    }

    std::mutex lock;
    RealtimeServers servers{lock};
    int64_t now = 1000;
};

} // namespace

TEST_F(MatchServerTest, PairsOrSeatsABotOrTellsOfADeclinedChallenge)
{
    Client swede = Find(1, "sv"), german = Find(2, "de"), other = Find(3, "sv");
    servers.Update(now);
    EXPECT_EQ(OpponentOf(swede), "3");
    EXPECT_EQ(OpponentOf(other), "1");
    EXPECT_EQ(OpponentOf(german), "");
    swede.Reconnect();
    servers.Update(now);
    EXPECT_EQ(OpponentOf(swede), "3") << "told again to whom may not have heard it";
    servers.Update(now += 10'000);
    EXPECT_EQ(OpponentOf(german), "-1");

    for (const bool accepts : {true, false}) {
        const IssuedChallenge challenge{4, 5, "game", "en"};
        Client challenger(servers.tickets, servers.matches.Challenge({4, {}}, challenge));
        ASSERT_EQ(servers.matches.ListChallenges(5).size(), 1u);
        EXPECT_FALSE(servers.matches.Accept({6, {}}, 4)) << "not theirs";
        const auto reply = accepts ? servers.matches.Accept({5, {}}, 4) : servers.matches.Decline(5, 4);
        Client challenged(servers.tickets, reply.value());
        servers.Update(now += 60'000);
        EXPECT_EQ(OpponentOf(challenger), accepts ? "5" : "ChallengeDeclined");
        EXPECT_EQ(OpponentOf(challenged), accepts ? "4" : "");
        EXPECT_TRUE(servers.matches.ListChallenges(5).empty());
    }

    Client patient(servers.tickets, servers.matches.Challenge({4, {}}, {4, 5, "game", "en"}));
    servers.matches.Accept({5, {}}, 4); // and the answer is lost
    EXPECT_TRUE(servers.matches.ListChallenges(5).empty());
    Client asking(servers.tickets, servers.matches.Accept({5, {}}, 4).value());
    ASSERT_TRUE(servers.matches.Accept({5, {}}, 4)) << "one more that was under way";
    servers.Update(now);
    EXPECT_EQ(OpponentOf(patient), "5");
    EXPECT_EQ(OpponentOf(asking), "4");
    EXPECT_FALSE(servers.matches.Accept({5, {}}, 4)) << "they play";

    servers.matches.Challenge({4, {}}, {4, 5, "game", "en"});
    servers.matches.Withdraw(4, 5);
    EXPECT_FALSE(servers.matches.Accept({5, {}}, 4));

    servers.matches.Challenge({4, {}}, {4, 5, "game", "en"});
    Client gone(servers.tickets, servers.matches.Challenge({4, {}}, {4, 5, "game", "en"}));
    servers.Update(now);
    servers.Update(now);
    EXPECT_EQ(OpponentOf(gone), "") << "to challenge somebody again is no end of it";
    Client waiting(servers.tickets, servers.matches.Accept({5, {}}, 4).value());
    gone.Disconnect();
    servers.Update(now += 1000);
    servers.Update(now += 11'000);
    servers.Update(now);
    EXPECT_EQ(OpponentOf(waiting), "ChallengeDeclined") << "nobody will come";

    Client quitting(servers.tickets, servers.matches.Challenge({4, {}}, {4, 5, "game", "en"}));
    servers.Update(now);
    quitting.Disconnect();
    servers.Update(now += 11'000);
    EXPECT_TRUE(servers.matches.ListChallenges(5).empty()) << "the challenger is gone";
}

TEST_F(MatchServerTest, NobodyWaitsForAFriendWhoPlaysWithSomebodyElse)
{
    Client challenger = Challenge(1, 2), stranger = Find(3, "en"), asked = Find(2, "en");
    servers.Update(now);
    EXPECT_EQ(OpponentOf(asked), "3");
    EXPECT_EQ(OpponentOf(challenger), "ChallengeDeclined");
    EXPECT_TRUE(servers.matches.ListChallenges(2).empty());
}

// The challenger may cancel too late: the friend has accepted, or both have been told their room.
TEST_F(MatchServerTest, NobodyWaitsForAChallengerWhoHasCancelled)
{
    Client early = Challenge(1, 2), accepting = Accept(2, 1);
    servers.matches.Withdraw(1, 2);
    servers.Update(now);
    servers.Update(now);
    EXPECT_EQ(OpponentOf(accepting), "ChallengeDeclined");

    Client patient = Challenge(1, 2), other = Accept(2, 1); // both have asked, and the second one cancels
    servers.matches.Withdraw(2, 1);
    servers.Update(now);
    servers.Update(now);
    EXPECT_EQ(OpponentOf(patient), "ChallengeDeclined");

    Client away = Challenge(1, 2), impatient = Accept(2, 1);
    away.Disconnect();
    servers.matches.Withdraw(2, 1);
    servers.Update(now);
    away.Reconnect();
    servers.Update(now);
    EXPECT_EQ(OpponentOf(away), "ChallengeDeclined") << "also who wasn't there at that moment";

    for (const bool searchesAgain : {false, true})
        for (const bool hasEntered : {false, true}) {
            Client late = Challenge(1, 2), alone = Accept(2, 1);
            servers.Update(now);
            Client seated = Enter(alone), challenger = hasEntered ? Enter(late) : Client();
            if (searchesAgain)
                Find(1, "en");
            else
                servers.matches.Withdraw(1, 2);
            EXPECT_FALSE(seated.TakeState<EndStateProto>("EndState")) << "the backend's threads have no sockets";
            servers.Update(now);
            const auto result = seated.TakeState<EndStateProto>("EndState");
            EXPECT_EQ(result == nullptr, hasEntered);
            if (result) {
                const bool isFirst = result->Player1EndState->Status == PlayerEndGameStatusProto::Won;
                EXPECT_EQ((isFirst ? result->Player2EndState : result->Player1EndState)->Status,
                          PlayerEndGameStatusProto::Resigned);
            }
        }

    Client late = Challenge(1, 2), alone = Accept(2, 1);
    servers.Update(now);
    Client seated = Enter(alone);
    servers.matches.Withdraw(1, 2);
    Enter(late).Disconnect(); // was under way already
    servers.Update(now += 11'000);
    EXPECT_TRUE(seated.TakeState<EndStateProto>("EndState"));
}

// The player may also lose the connection for a moment, while an earlier search request reaches the backend late.
TEST_F(MatchServerTest, WhoeverClosesTheGameAndSearchesAgainHasLeft)
{
    enum Presence { Gone, GoneForLong, GoneUnnoticed, BackSoon, StillPlaying, StillWatching };
    for (const Presence presence : {Gone, GoneForLong, GoneUnnoticed, BackSoon, StillPlaying, StillWatching}) {
        Client one = Find(1, "en"), other = Find(2, "en");
        servers.Update(now);
        Client searching = Enter(one), waiting = Enter(other);
        const bool isAway = presence == Gone || presence == GoneForLong, hasLeft = isAway || presence == GoneUnnoticed;
        if (isAway || presence == BackSoon) searching.Disconnect();
        if (presence == GoneForLong) servers.Update(now += 30'000);
        const Client next = Find(1, "sv");
        if (presence == BackSoon) searching.Reconnect();
        if (presence == StillPlaying) searching.Send(MessageType::StateRequest);
        if (presence == StillWatching) servers.Update(now += 30'000);
        if (!isAway) searching.Disconnect();
        servers.Update(now += 9'000);
        EXPECT_FALSE(waiting.TakeState<EndStateProto>("EndState")) << presence;
        servers.Update(now += 2'000);
        const auto result = waiting.TakeState<EndStateProto>("EndState");
        ASSERT_EQ(result != nullptr, hasLeft) << presence;
        if (!result) continue;
        EXPECT_EQ(std::max(result->Player1EndState->Status, result->Player2EndState->Status),
                  PlayerEndGameStatusProto::Left);
    }
}
