#include "peers/realtime/RealtimeServers.h"
#include "realtime/room/RoomServerInfoModel.h"
#include "realtime/schema/Tables.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using OstrelRTP::Message;
using OstrelRTP::MessageType;

namespace {

// Keeps what the server has sent.
struct Link : ClientLink {
    void Send(const Message& message) override { received.push_back(message); }
    void Close() override { isClosed = true; }
    int GetLatency() const override { return 0; }
    std::vector<Message> received;
    bool isClosed = false;
};

// A client without network or life cycle: a test reads and sends each of its messages. The functions `Take…` return
// what the server has sent since the last of these calls.
class Client {
public:
    Client() = default;
    // The payload of `parameters` is the client's ticket.
    Client(const Tickets& tickets, const OstrelRTP::ConnectionParameters& parameters)
        : m_serverSide(tickets.Find(parameters.GetInitPayload())->client)
    {
        Reconnect();
    }
    void Reconnect() { m_serverSide.lock()->Connect(m_link = std::make_shared<Link>()); }
    void Disconnect() { m_serverSide.lock()->Disconnect(*m_link); }
    bool IsClosed() const { return m_link->isClosed; }

    std::vector<Message> Take() { return std::exchange(m_link->received, {}); }
    std::vector<MessageType> TakeTypes()
    {
        std::vector<MessageType> types;
        for (const Message& message : Take())
            types.push_back(message.type);
        return types;
    }
    // Returns the latest state with this key, or null if none was sent. The other messages are lost.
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
                EXPECT_NE(child->CacheKey(), 0) << "the state \"" << child->Key()->str() << "\" has no cache key";
                const std::vector<uint8_t> data(child->Data()->begin(), child->Data()->end());
                if (child->Key()->str() == key) state.reset(ReadTable<Table>(data).UnPack());
            }
        }
        return state;
    }
    std::unique_ptr<GameStateProtoT> TakeGameState() { return TakeState<GameStateProto>("GameState"); }

    void Send(MessageType type, std::vector<uint8_t> content = {}) { m_serverSide.lock()->OnMessage({type, content}); }
    // Sends the game's state under this key, `times` times in one message.
    void SendState(const GameStateProtoT& game, const std::string& key = "GameState", size_t times = 1)
    {
        flatbuffers::FlatBufferBuilder inner;
        const auto data = FinishTable(inner, GameStateProto::Pack(inner, &game));
        flatbuffers::FlatBufferBuilder builder;
        const auto name = builder.CreateString(key); // may contain zero bytes
        const auto bytes = builder.CreateVector(data);
        constexpr int64_t NoCacheKey = 0; // only the room gives a state its cache key
        const std::vector children(times, OstrelRTP::CreateChildStateProto(builder, name, NoCacheKey, bytes));
        Send(MessageType::StateUpdate, FinishTable(builder, OstrelRTP::CreateStateProtoDirect(builder, &children)));
    }
    // Ends the turn that `game` is in, whoever has it, and adds the points to that player's score.
    void Submit(GameStateProtoT game, int points)
    {
        const bool isTurnOfPlayer1 = game.CurrentTurnIndex % 2 == 1;
        (isTurnOfPlayer1 ? game.Player1Score : game.Player2Score) += points;
        game.Action = GameActionProto::Submit;
        ++game.CurrentTurnIndex;
        SendState(game);
    }

private:
    std::weak_ptr<ServedClient> m_serverSide; // the server's object for this client
    std::shared_ptr<Link> m_link;
};

// A match between the players 7 and 8, in which each has one turn.
class RoomTest : public testing::Test {
protected:
    static constexpr int64_t Start = 5000; // milliseconds on the servers' clock

    RoomTest()
        : room(servers.rooms.Open(
              {MatchPlayer{7, {{"boosters", "freeze,bomb"}, {"tileBackId", "4"}, {"language", "sv"}}},
               MatchPlayer{8, {}}},
              Start))
    {
        first = Client(servers.tickets, room->IssueTicket(/*player=*/0, servers.tickets));
        second = Client(servers.tickets, room->IssueTicket(/*player=*/1, servers.tickets));
    }

    std::mutex lock;
    RealtimeServers servers{lock, {.maxTurns = 2}};
    std::shared_ptr<Room> room;
    Client first, second; // in the order of their turns
};

} // namespace

TEST_F(RoomTest, StartsWithThePlayersParameters)
{
    const std::vector<Message> messages = first.Take();
    ASSERT_EQ(messages.at(0).type, MessageType::RoomInitialize)
        << "the client ends the match if another message comes first";
    first.Reconnect(); // gets the first message once more
    const auto game = first.TakeGameState();
    EXPECT_EQ(game->CurrentTurnIndex, 1);
    EXPECT_EQ(game->Player1Id, 7);
    EXPECT_EQ(game->Player2Id, 8);
    EXPECT_EQ(game->Language, "sv");
    EXPECT_EQ(game->Player1TileBackId, 4);
    EXPECT_EQ(game->Player1Status, PlayerGameStatusProto::Active);
    EXPECT_EQ(game->CurrentTurnWillEndAtTick - game->CurrentTurnStartedAtTick, RoomTurnLength);
    ASSERT_EQ(game->Player1Boosters.size(), 2u);
    EXPECT_EQ(game->Player1Boosters[1]->BoosterName, "bomb");
    EXPECT_EQ(game->Player1Boosters[1]->Id, 1); // its index in the hand
    EXPECT_EQ(game->Player1Boosters[1]->Seed, -1) << "a booster has a seed before it was played";
    EXPECT_TRUE(game->Player2Boosters.empty());
}

TEST_F(RoomTest, OnlyThePlayerOfTheTurnCanPlayAndOnlyByTheRules)
{
    const auto start = first.TakeGameState();
    second.Submit(*start, 50);
    EXPECT_FALSE(first.TakeGameState()) << "a player has played in the opponent's turn";

    servers.Update(Start + 1000);
    GameStateProtoT cheat = *start;
    cheat.Player2Id = 99;
    cheat.MaxTurns = 100;
    cheat.Sender = 8;
    first.Submit(cheat, 10);
    const auto next = second.TakeGameState();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->CurrentTurnIndex, 2);
    EXPECT_EQ(next->Player1Score, 10);
    EXPECT_EQ(next->Player2Id, 8) << "a client has changed the opponent";
    EXPECT_EQ(next->MaxTurns, 2) << "a client has changed the number of turns";
    EXPECT_EQ(next->Sender, 7) << "a client has sent a state in the opponent's name";
    EXPECT_EQ(next->CurrentTurnStartedAtTick, Start + 1000);
    EXPECT_EQ(next->CurrentTurnWillEndAtTick, Start + 1000 + RoomTurnLength);
    EXPECT_TRUE(first.TakeGameState()) << "the sender doesn't get the new state";

    GameStateProtoT booster = *next;
    booster.Action = GameActionProto::ActivatedBooster;
    booster.CurrentTurnWillEndAtTick += 5000; // more time for the player
    servers.Update(Start + 2000);
    second.SendState(booster);
    EXPECT_EQ(first.TakeGameState()->CurrentTurnWillEndAtTick, booster.CurrentTurnWillEndAtTick)
        << "a booster doesn't prolong the turn";
}

TEST_F(RoomTest, EndsAfterTheLastTurnAndClosesLater)
{
    first.Submit(*first.TakeGameState(), 10);
    second.Submit(*second.TakeGameState(), 20);
    EXPECT_EQ(first.TakeState<EndStateProto>("EndState")->Player1EndState->Status, PlayerEndGameStatusProto::Lost);
    second.Take();
    const int64_t closingTime = Start + RoomRules().openAfterEnd; // no time has passed during the match
    servers.Update(closingTime);
    EXPECT_TRUE(second.Take().empty()) << "the room was closed while the players may still send emotes";
    servers.Update(closingTime + 1);
    EXPECT_EQ(second.TakeTypes(), std::vector{MessageType::RoomClosed});

    second.Reconnect();
    EXPECT_EQ(second.TakeTypes(), (std::vector{MessageType::RoomInitialize, MessageType::RoomClosed}))
        << "a player who comes back late doesn't get the result, or isn't told that the room is closed";
}

TEST_F(RoomTest, EndsTurnsThatTakeTooLong)
{
    const int64_t end = Start + RoomTurnLength + RoomRules().submitGracePeriod;
    servers.Update(end);
    EXPECT_EQ(first.TakeGameState()->CurrentTurnIndex, 1)
        << "the turn was ended though its last word may still be on the way";
    servers.Update(end + 1);
    const auto next = first.TakeGameState();
    EXPECT_EQ(next->Action, GameActionProto::ServerSubmitTurn);
    EXPECT_EQ(next->CurrentTurnIndex, 2);
    EXPECT_EQ(next->Sender, 7); // the player whose turn the server has ended
    EXPECT_EQ(next->CurrentTurnWillEndAtTick, end + 1 + RoomTurnLength);

    GameStateProtoT late = *next;
    late.CurrentTurnIndex = 1;
    first.Submit(late, 30);
    EXPECT_EQ(second.TakeGameState()->Player1Score, 0) << "a word counts that came after the end of its turn";
}

// A `RoomPlayerHandle` tells a client how many of its messages have arrived. A `Broadcast` also goes back to its
// sender, a `BroadcastOthers` doesn't.
TEST_F(RoomTest, RelaysBroadcastsAndTellsClientsHowManyMessagesHaveArrived)
{
    first.Take();
    second.Take();
    first.Send(MessageType::Broadcast, {1});
    first.Send(MessageType::BroadcastOthers, {2});
    using enum MessageType;
    EXPECT_EQ(first.TakeTypes(), (std::vector{Broadcast, RoomPlayerHandle, RoomPlayerHandle}));
    EXPECT_EQ(second.TakeTypes(), (std::vector{Broadcast, BroadcastOthers}));
    // After the two broadcasts, three invalid messages.
    for (const auto type : {StateUpdate, StateData, static_cast<MessageType>(999)})
        first.Send(type, {1, 2, 3});
    const auto last = first.Take().back();
    EXPECT_EQ(ReadTable<OstrelRTP::RoomPlayerHandleProto>(last.content).ReceivedMessages(), 5)
        << "invalid messages aren't counted, and the client would send them again";
}

TEST_F(RoomTest, KeepsAClientsOwnStatesButNoResultFromIt)
{
    first.SendState(GameStateProtoT{}, "EndState");
    first.SendState(GameStateProtoT{}, "own");
    EXPECT_FALSE(second.TakeState<EndStateProto>("EndState")) << "a player has decided the result";
    first.Reconnect();
    EXPECT_TRUE(first.TakeState<GameStateProto>("own"))
        << "the room hasn't kept a state with a key that it doesn't know";
}

TEST_F(RoomTest, LimitsWhatOnePlayerCanSendToTheOther)
{
    const std::string commas(20'000, ','); // each comma begins one more booster
    const auto crowded = servers.rooms.Open({MatchPlayer{7, {{"boosters", commas}}}, MatchPlayer{8, {}}}, Start);
    EXPECT_EQ(Client(servers.tickets, crowded->IssueTicket(1, servers.tickets)).TakeGameState()->Player1Boosters.size(),
              3u)
        << "a player has more boosters than a hand holds";

    const auto game = second.TakeGameState();
    // Clients read a key only up to its first zero byte, and would take these states for the room's own.
    for (const char* key : {"EndState", "GameState"})
        first.SendState(GameStateProtoT{}, std::string(key) + '\0');
    first.SendState(GameStateProtoT{}, "repeated", 10'000); // many times in one message
    for (int i = 0; i < 1000; ++i)
        first.SendState(GameStateProtoT{}, "mine " + std::to_string(i));
    GameStateProtoT endless = *game;
    endless.Language = std::string(500'000, 'x');
    first.SendState(endless, "mine 0");
    first.Send(MessageType::BroadcastOthers, std::vector<uint8_t>(500'000));
    EXPECT_LT(second.Take().size(), 20u) << "the other player gets too many messages";

    second.Reconnect();
    const std::vector<Message> messages = second.Take();
    const auto* states =
        ReadTable<OstrelRTP::RoomInitializeProto>(messages.at(0).content).CurrentState()->ChildStates();
    const auto countStates = [&](const char* wanted) {
        return std::ranges::count(*states, wanted, [](const auto* state) { return state->Key()->str(); });
    };
    EXPECT_LT(messages[0].content.size(), 10'000u) << "the other player gets too many bytes";
    EXPECT_EQ(countStates("mine 0"), 1)
        << "a state with an unknown key was lost, though later versions of the game may send such states";
    EXPECT_EQ(countStates("EndState"), 0) << "a player has decided the result";
    first.Submit(*game, 10);
    EXPECT_EQ(second.TakeGameState()->Player1Score, 10) << "the match doesn't go on";
}

TEST_F(RoomTest, PlayersWhoResignOrStayAwayLose)
{
    auto game = second.TakeGameState();
    game->Player2Status = PlayerGameStatusProto::Resigned;
    second.SendState(*game, "GameState", 2); // resigns twice in one message
    using enum MessageType;
    // The match's last state, its result, the end of the room, and the answer to the message.
    EXPECT_EQ(second.TakeTypes(), (std::vector{StateData, StateData, RoomClosed, RoomPlayerHandle}))
        << "the match has ended more than once";
    const auto result = first.TakeState<EndStateProto>("EndState");
    EXPECT_EQ(result->Player1EndState->Status, PlayerEndGameStatusProto::Won);
    EXPECT_EQ(result->Player2EndState->Status, PlayerEndGameStatusProto::Resigned);

    const auto other = servers.rooms.Open({MatchPlayer{7, {}}, MatchPlayer{8, {}}}, Start);
    Client staying(servers.tickets, other->IssueTicket(0, servers.tickets));
    Client leaving(servers.tickets, other->IssueTicket(1, servers.tickets));
    const int64_t almostTooLong = RoomRules().disconnectTimeout - 10'000;
    int64_t now = Start;
    servers.Update(now += 1000);
    leaving.Disconnect();
    servers.Update(now += almostTooLong);
    leaving.Reconnect();
    leaving.Disconnect();
    servers.Update(now += almostTooLong);
    EXPECT_FALSE(staying.TakeState<EndStateProto>("EndState"))
        << "the time away doesn't start anew with each connection";
    servers.Update(now += 11'000); // a second later than the timeout
    EXPECT_EQ(staying.TakeState<EndStateProto>("EndState")->Player2EndState->Status, PlayerEndGameStatusProto::Left);
}

// When the server stops, a match ends by its score. But a player who has entered the room and is disconnected at that
// moment has left.
TEST_F(RoomTest, EndsItsMatchWhenTheServerStops)
{
    using enum PlayerEndGameStatusProto;
    struct Case {
        const char* name;
        PlayerEndGameStatusProto resultOfFirst;
        bool hasFirstEntered = false;
        bool hasSecondEntered = false;
        bool hasSecondDisconnected = false;
    };
    const Case cases[] = {
        {"nobody has entered", Draw},
        {.name = "one has entered", .resultOfFirst = Draw, .hasFirstEntered = true},
        {.name = "both are there", .resultOfFirst = Lost, .hasFirstEntered = true, .hasSecondEntered = true},
        {.name = "one is away",
         .resultOfFirst = Won,
         .hasFirstEntered = true,
         .hasSecondEntered = true,
         .hasSecondDisconnected = true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        int rewards = 0;
        RealtimeServers ending(lock, /*roomRules=*/{}, /*matchRules=*/{},
                               [&](const MatchPlayer&, const EndStateForPlayerProtoT&) { ++rewards; });
        const auto match = ending.rooms.Open({MatchPlayer{7, {}}, MatchPlayer{8, {}}}, Start);
        const auto enter = [&](int player) {
            return Client(ending.tickets, match->IssueTicket(player, ending.tickets));
        };
        Client player1 = c.hasFirstEntered ? enter(0) : Client();
        Client player2 = c.hasSecondEntered ? enter(1) : Client();
        if (c.hasSecondEntered) {
            player1.Submit(*player1.TakeGameState(), 10);
            player2.Submit(*player2.TakeGameState(), 20);
        }
        if (c.hasSecondDisconnected) player2.Disconnect();
        ending.rooms.Finish();
        ending.Update(Start + 1000); // must not end the match again
        EXPECT_EQ(rewards, 2) << "not every player was rewarded once";
        if (!c.hasFirstEntered) player1 = enter(0); // who comes too late still gets the result
        const auto result = player1.TakeState<EndStateProto>("EndState");
        ASSERT_TRUE(result) << "the match hasn't ended";
        EXPECT_EQ(result->Player1EndState->Status, c.resultOfFirst);
    }
}

namespace {

// `Find`, `Challenge` and `Accept` return clients that are connected to the match server. Their numbers are user ids:
// with `Challenge(4, 5)`, player 4 challenges player 5, and with `Accept(5, 4)`, player 5 accepts.
class MatchServerTest : public testing::Test {
protected:
    Client Find(int64_t userId, const std::string& language)
    {
        return Client(servers.tickets, servers.matches.FindMatch({userId, {{"language", language}}}, GameType));
    }
    Client Challenge(int64_t userId, int64_t friendId)
    {
        return Client(servers.tickets, servers.matches.Challenge({userId, {}}, {userId, friendId, GameType, "en"}));
    }
    Client Accept(int64_t userId, int64_t friendId)
    {
        return Client(servers.tickets, servers.matches.Accept({userId, {}}, friendId).value());
    }
    // Returns what the match server has answered: the opponent's id, or "ChallengeDeclined". Empty if there is no
    // answer yet.
    static std::string AnswerTo(Client& client)
    {
        const std::vector<Message> messages = client.Take();
        if (messages.empty()) return {};
        if (messages[0].type != MessageType::MatchFound) return EnumeratorName(messages[0].type);
        return messages[0].ParseJsonContent<OstrelRTP::RoomServerInfoModel>().opponentId;
    }
    // Enters the room that the match server's answer names. Returns the player's client in that room.
    Client Enter(Client& search)
    {
        const auto room = search.Take().at(0).ParseJsonContent<OstrelRTP::RoomServerInfoModel>();
        return Client(servers.tickets, room.connectionParameters);
    }

    // The first update may decline a challenge; the second one then sends the answer.
    void UpdateTwice()
    {
        servers.Update(now);
        servers.Update(now);
    }
    static std::set<PlayerEndGameStatusProto> StatusesIn(const EndStateProtoT& result)
    {
        return {result.Player1EndState->Status, result.Player2EndState->Status};
    }

    static constexpr const char* GameType = "game"; // any type: only players of the same one are paired
    std::mutex lock;
    RealtimeServers servers{lock};
    int64_t now = 1000;
    const int64_t challengeAbsenceTimeout = MatchRules().challengeAbsenceTimeout;
    const int64_t abandonTimeout = RoomRules().abandonTimeout;
};

} // namespace

TEST_F(MatchServerTest, PairsPlayersOfOneLanguageOrGivesThemABot)
{
    Client swede = Find(1, "sv"), german = Find(2, "de"), otherSwede = Find(3, "sv");
    servers.Update(now);
    EXPECT_EQ(AnswerTo(swede), "3");
    EXPECT_EQ(AnswerTo(otherSwede), "1");
    EXPECT_EQ(AnswerTo(german), "");
    swede.Reconnect();
    servers.Update(now);
    EXPECT_EQ(AnswerTo(swede), "3") << "the answer isn't sent again on a new connection";
    servers.Update(now += MatchRules().botAfter);
    EXPECT_EQ(AnswerTo(german), std::to_string(MatchPlayer::BotId)) << "a player without an opponent gets no bot";
}

TEST_F(MatchServerTest, FriendsAcceptOrDeclineAChallenge)
{
    for (const bool accepts : {true, false}) {
        Client challenger = Challenge(4, 5);
        ASSERT_EQ(servers.matches.ListChallenges(5).size(), 1u);
        EXPECT_FALSE(servers.matches.Accept({6, {}}, 4)) << "a player has accepted a challenge to somebody else";
        const auto reply = accepts ? servers.matches.Accept({5, {}}, 4) : servers.matches.Decline(5, 4);
        Client friendsClient(servers.tickets, reply.value()); // the game connects after declining, too
        servers.Update(now);
        EXPECT_EQ(AnswerTo(challenger), accepts ? "5" : "ChallengeDeclined");
        EXPECT_EQ(AnswerTo(friendsClient), accepts ? "4" : "");
        EXPECT_TRUE(servers.matches.ListChallenges(5).empty());
    }
}

TEST_F(MatchServerTest, AChallengeCanBeAcceptedAgainOnlyUntilItsMatch)
{
    Client challenger = Challenge(4, 5);
    servers.matches.Accept({5, {}}, 4); // as if the answer was lost: the client repeats the request below
    EXPECT_TRUE(servers.matches.ListChallenges(5).empty());
    Client friendsClient = Accept(5, 4);
    ASSERT_TRUE(servers.matches.Accept({5, {}}, 4)) << "a second repetition of the request was refused";
    servers.Update(now);
    EXPECT_EQ(AnswerTo(challenger), "5");
    EXPECT_EQ(AnswerTo(friendsClient), "4");
    EXPECT_FALSE(servers.matches.Accept({5, {}}, 4)) << "a challenge was accepted again during its match";
}

TEST_F(MatchServerTest, AChallengeEndsWithItsChallenger)
{
    Challenge(4, 5);
    servers.matches.Withdraw(4, 5);
    EXPECT_FALSE(servers.matches.Accept({5, {}}, 4)) << "a withdrawn challenge was accepted";

    Challenge(4, 5); // the next challenge replaces this one
    Client challenger = Challenge(4, 5);
    UpdateTwice();
    EXPECT_EQ(AnswerTo(challenger), "") << "the second challenge was declined together with the first";
    Client friendsClient = Accept(5, 4);
    challenger.Disconnect();
    now += challengeAbsenceTimeout;
    UpdateTwice();
    EXPECT_EQ(AnswerTo(friendsClient), "") << "the friend waits no longer, though the challenger may still come back";
    now += 1;
    UpdateTwice();
    EXPECT_EQ(AnswerTo(friendsClient), "ChallengeDeclined") << "the friend still waits for a challenger who is gone";

    Client unanswered = Challenge(4, 5);
    servers.Update(now);
    unanswered.Disconnect();
    servers.Update(now += challengeAbsenceTimeout + 1);
    EXPECT_TRUE(servers.matches.ListChallenges(5).empty()) << "a challenge is still open though the challenger is gone";
}

TEST_F(MatchServerTest, NobodyWaitsForAFriendWhoPlaysWithSomebodyElse)
{
    Client challenger = Challenge(1, 2), stranger = Find(3, "en"), searchOfFriend = Find(2, "en");
    servers.Update(now);
    EXPECT_EQ(AnswerTo(searchOfFriend), "3");
    EXPECT_EQ(AnswerTo(challenger), "ChallengeDeclined");
    EXPECT_TRUE(servers.matches.ListChallenges(2).empty());
}

TEST_F(MatchServerTest, AChallengerDoesNotWaitForAFriendWhoAcceptsAndThenCancels)
{
    Client challenger = Challenge(1, 2), friendsClient = Accept(2, 1);
    servers.matches.Withdraw(2, 1);
    UpdateTwice();
    EXPECT_EQ(AnswerTo(challenger), "ChallengeDeclined") << "the challenger waits for a friend who has cancelled";

    challenger = Challenge(1, 2), friendsClient = Accept(2, 1);
    challenger.Disconnect();
    servers.matches.Withdraw(2, 1);
    servers.Update(now);
    challenger.Reconnect();
    servers.Update(now);
    EXPECT_EQ(AnswerTo(challenger), "ChallengeDeclined")
        << "a challenger who was away isn't told that the friend has cancelled";
}

// The challenger may cancel too late: the friend has accepted, or both have been told their room.
TEST_F(MatchServerTest, AFriendDoesNotWaitForAChallengerWhoHasCancelled)
{
    using enum PlayerEndGameStatusProto;
    Client challenger = Challenge(1, 2), friendsClient = Accept(2, 1);
    servers.matches.Withdraw(1, 2);
    UpdateTwice();
    EXPECT_EQ(AnswerTo(friendsClient), "ChallengeDeclined") << "the friend waits for a challenger who has cancelled";

    // Both were told their room, and the friend is there already. Then the challenger cancels or searches again. This
    // ends the match in the next update, unless the challenger has entered the room.
    for (const bool searchesAgain : {false, true})
        for (const bool hasEntered : {false, true}) {
            challenger = Challenge(1, 2), friendsClient = Accept(2, 1);
            servers.Update(now);
            Client friendInRoom = Enter(friendsClient), challengerInRoom = hasEntered ? Enter(challenger) : Client();
            if (searchesAgain)
                Find(1, "en");
            else
                servers.matches.Withdraw(1, 2);
            EXPECT_FALSE(friendInRoom.TakeState<EndStateProto>("EndState"))
                << "the match ended within `Withdraw` or `FindMatch`, and not in the next update";
            servers.Update(now);
            const auto result = friendInRoom.TakeState<EndStateProto>("EndState");
            EXPECT_EQ(result != nullptr, !hasEntered)
                << (hasEntered ? "a player in the room was thrown out" : "the friend still waits");
            if (result) EXPECT_EQ(StatusesIn(*result), (std::set{Won, Resigned}));
        }

    challenger = Challenge(1, 2), friendsClient = Accept(2, 1);
    servers.Update(now);
    Client friendInRoom = Enter(friendsClient);
    servers.matches.Withdraw(1, 2);
    Enter(challenger).Disconnect(); // this connection was already under way when the player cancelled
    servers.Update(now += abandonTimeout + 1);
    EXPECT_TRUE(friendInRoom.TakeState<EndStateProto>("EndState")) << "the friend still waits in the room";
}

// A new search alone doesn't prove that a player has left: the request may be an old one that comes late, while the
// player has only lost the connection for a moment.
TEST_F(MatchServerTest, APlayerWhoClosesTheGameAndSearchesAgainHasLeftTheMatch)
{
    const auto passLongTime = [&] { servers.Update(now += 30'000); };
    const auto doNothing = [](Client&) {};
    const auto disconnect = [](Client& player) { player.Disconnect(); };
    // In every case the player is disconnected at the end, but counts as having left only if there was no sign of
    // life after the new search.
    struct Case {
        const char* name;
        std::function<void(Client&)> beforeNewSearch;
        std::function<void(Client&)> afterNewSearch;
        bool hasLeft; // if so, the match ends `abandonTimeout` after the new search
    };
    const Case cases[] = {
        {"disconnects just before the new search", disconnect, doNothing, true},
        {"disconnects long before the new search",
         [&](Client& player) {
             player.Disconnect();
             passLongTime();
         },
         doNothing, true},
        {"the server notices only after the new search that the connection is lost", doNothing, disconnect, true},
        {"connects again after the new search", disconnect,
         [](Client& player) {
             player.Reconnect();
             player.Disconnect();
         },
         false},
        {"sends a message after the new search", doNothing,
         [](Client& player) {
             player.Send(MessageType::StateRequest);
             player.Disconnect();
         },
         false},
        {"stays connected for long after the new search", doNothing,
         [&](Client& player) {
             passLongTime();
             player.Disconnect();
         },
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Client search = Find(1, "en"), searchOfOpponent = Find(2, "en");
        servers.Update(now);
        Client player = Enter(search), opponent = Enter(searchOfOpponent);
        c.beforeNewSearch(player);
        const Client newSearch = Find(1, "en");
        c.afterNewSearch(player);

        servers.Update(now += abandonTimeout);
        EXPECT_FALSE(opponent.TakeState<EndStateProto>("EndState")) << "the match has ended too early";
        servers.Update(now += 1);
        const auto result = opponent.TakeState<EndStateProto>("EndState");
        ASSERT_EQ(result != nullptr, c.hasLeft) << (c.hasLeft ? "the opponent still waits" : "a player was thrown out");
        if (result)
            EXPECT_EQ(StatusesIn(*result), (std::set{PlayerEndGameStatusProto::Won, PlayerEndGameStatusProto::Left}));
    }
}
