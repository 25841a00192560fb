/*
 * Plays matches between two clients, a backend and its realtime servers in one process, and checks
 * the states, errors and messages that come out. The clock stands still until a test calls Run or
 * RunUntil; both move everything forward frame by frame. A test starts a life cycle with Start,
 * lets it search, challenge or answer a challenge, lets time pass and compares the client's state
 * with the expected one. Failures come in from outside: a test replaces the executor of a player's
 * request queue, decides in onConnect how a new connection behaves, or breaks a connection and
 * feeds it messages.
 */
#include "platform/log/Log.h"
#include "realtime/states/MatchRequestQueue.h"
#include "realtime/states/RtpRequests.h"
#include "tests/support/LostAnswer.h"
#include "tests/support/Player.h"

using namespace OstrelRTP;

namespace {

std::shared_ptr<Backend> MakeBackend()
{
    // The settings are read while this world exists. It ends with the function, whereas the
    // backend lives on and the players use worlds of their own.
    const World world;
    return std::make_shared<Backend>(Backend::Options{OstrelConnector::ConnectorSettings::Current()});
}

// Two clients and their servers on one hand-driven clock.
class LifeCycleTest : public testing::Test {
protected:
    LifeCycleTest()
    {
        for (Player* player : {&ann, &bob})
            player->PlayInProcess();
    }
    // Advances in whole frames, so time can pass the end by up to a frame: Run(0.01) still takes
    // one step of 0.05 seconds, and Run(0) takes none.
    void Run(double seconds)
    {
        for (const double end = m_now + seconds; m_now < end;)
            Step();
    }
    // Checks the condition before each step, so nothing moves if it already holds. The last check
    // after the loop counts a condition that only the final step has fulfilled.
    bool RunUntil(const std::function<bool()>& condition, double limit = 30)
    {
        for (const double end = m_now + limit; m_now < end;) {
            if (condition()) return true;
            Step();
        }
        return condition();
    }
    // Both look for an opponent, find each other, and join their room.
    void Meet()
    {
        ann.Start().StartMatching();
        bob.Start().StartMatching();
        ASSERT_TRUE(BothReachARoom());
    }
    bool BothReachARoom()
    {
        return RunUntil([&] { return ann.GetState() == "ConnectedToRoom" && bob.GetState() == "ConnectedToRoom"; });
    }
    // Only friends who are online can be challenged. A player who sends any request counts as online.
    void BefriendAndComeOnline()
    {
        backend->GetFriendships().Invite(ann.id, bob.id);
        backend->GetFriendships().Invite(bob.id, ann.id);
        for (Player* player : {&ann, &bob})
            Ask(*player, RequestListChallenges());
    }
    // Expects Ann's life cycle to fail with this error after that time, give or take a second.
    void ExpectErrorAfter(double seconds, const std::string& error)
    {
        // The time counts from this call, so callers make it just when the wait in question
        // begins. For 15 seconds, the state mustn't be an error at 14 and must be one at 16. The
        // prefix added below is common to these errors, so callers leave it out.
        Run(seconds - 1);
        EXPECT_NE(ann.GetState(), "Error");
        Run(2);
        EXPECT_EQ(ann.GetError(), "StateTimeout: " + error);
    }

    // The order of these members matters. The log is captured before the backend and the players
    // are created and until they are destroyed, and the backend has to exist before it is handed
    // to the players.
    Log::Capture log;
    std::shared_ptr<Backend> backend = MakeBackend();
    Player ann{backend, "ann"};
    Player bob{backend, "bob"};

private:
    void Step()
    {
        constexpr double Frame = 1.0 / 20;
        m_now += Frame;
        constexpr int64_t ServerClockOffset = 1'000'000; // the servers' clock isn't the clients'
        // The servers count in milliseconds, the clients in seconds since the last frame. After
        // the first step m_now is 0.05, and the servers get 1'000'050. A client that took its own
        // clock for the room's time would be far off.
        backend->GetRealtimeServers().Update(static_cast<int64_t>(m_now * 1000) + ServerClockOffset);
        ann.Step(Frame);
        bob.Step(Frame);
    }
    double m_now = 0;
};

using Lines = std::vector<std::string>;

// For tests in which Ann plays alone: with a bot as the opponent, she reaches a room without Bob.
const Player::Parameters WithBot{{"language", "sv"}, {"botMatch", "true"}};

// Loses the backend's first answers.
class AnswerLosingNetwork : public OstrelConnector::HttpExecutor {
public:
    explicit AnswerLosingNetwork(std::shared_ptr<HttpExecutor> network, int answers = 1)
        : m_network(std::move(network)), m_answersToLose(answers)
    {
    }

    std::shared_ptr<OstrelConnector::HttpResponse> Request(const std::string& url, std::string body,
                                                           Headers headers) override
    {
        // The request is passed on even if its answer will be lost. So the backend has already
        // acted on it when the client, which knows nothing of that, tries again.
        const auto answer = m_network->Request(url, std::move(body), std::move(headers));
        // The counter is compared before it is decremented: with 1, the first answer is lost (1 >
        // 0) and the second gets through (0 > 0 is false).
        return m_answersToLose-- > 0 ? std::make_shared<LostAnswer>() : answer;
    }

private:
    std::shared_ptr<HttpExecutor> m_network;
    int m_answersToLose; // from now on
};

} // namespace

TEST_F(LifeCycleTest, TwoPlayersMeetInARoomAndShareIt)
{
    Meet();
    EXPECT_EQ(ann.match->GetOpponentId(), std::to_string(bob.id));
    EXPECT_EQ(ann.match->GetOpponent()->username, "auto" + std::to_string(bob.id));
    EXPECT_EQ(ann.match->GetRoomId(), bob.match->GetRoomId());
    EXPECT_TRUE(log.Contains(R"("initPayload":"***","encryptionKey":"***")"))
        << "the log contains the secrets of a ticket";

    ann.Do([](IRoomHandler& room) { room.UpdateState("line", Line("state")); });
    ann.Say("to the others");
    // Bob hears his own line only because he isn't excluded. Ann's line before it went through Say
    // and is expected at Bob's alone.
    bob.Do([](IRoomHandler& room) { room.Broadcast("line", Line("to all"), /*excludeMyself=*/false); });
    Run(0.1);
    EXPECT_EQ(ann.receivedStates, Lines{"state"});
    EXPECT_EQ(bob.receivedStates, Lines{"state"});
    EXPECT_EQ(ann.receivedBroadcasts, Lines{"to all"});
    EXPECT_EQ(bob.receivedBroadcasts, (Lines{"to the others", "to all"}));

    int64_t annsTime = 0, bobsTime = 0;
    // Both times are read without a step in between, so they differ only by what the two clients
    // believe the room's time to be. The tolerance of 50 milliseconds is one frame.
    ann.Do([&](IRoomHandler& room) { annsTime = room.GetCurrentRoomTime(); });
    bob.Do([&](IRoomHandler& room) {
        bobsTime = room.GetCurrentRoomTime();
        EXPECT_EQ(room.GetPlayerStatus(std::to_string(ann.id))->status, ConnectionStatus::Connected);
    });
    EXPECT_NEAR(static_cast<double>(annsTime), static_cast<double>(bobsTime), 50)
        << "the room's time differs by more than a frame between the players";
}

TEST_F(LifeCycleTest, MessagesSentWhileTheConnectionIsGoneArriveOnce)
{
    Meet();
    Lines said;
    const auto say = [&](const std::string& text) {
        said.push_back(text);
        ann.Say(text);
    };
    say("before");
    Run(0.1);
    for (int i = 0; i < 3; ++i) {
        say("just before the connection breaks " + std::to_string(i));
        ann.connection.lock()->Break();
        say("before the client notices it " + std::to_string(i));
        // Exactly one frame: enough for the client to notice the loss, but too short to be
        // connected again, so that the next line is really said while away.
        Run(0.05);
        EXPECT_EQ(ann.GetState(), "ReconnectingToRoom");
        say("while away " + std::to_string(i));
        ASSERT_TRUE(RunUntil([&] { return ann.GetState() == "ConnectedToRoom"; }));
    }
    Run(0.1);
    // Comparing the whole lists finds lost, repeated and reordered lines alike. There are ten: one
    // from the start and three from each of the three rounds.
    EXPECT_EQ(bob.receivedBroadcasts, said);
}

TEST_F(LifeCycleTest, PlayersWithoutAnOpponentGetABot)
{
    ann.Start().StartMatching();
    bob.Start(/*configuration=*/{}, {{"language", "de"}}).StartMatching(); // Ann's is Swedish, so the two aren't paired
    Run(9);                                                                // bots come after ten seconds
    EXPECT_EQ(ann.GetState(), "Matching");
    ASSERT_TRUE(RunUntil([&] { return ann.GetState() == "ConnectedToRoom"; }, 2));
    EXPECT_EQ(ann.match->GetOpponentId(), std::to_string(MatchPlayer::BotId));
    EXPECT_FALSE(ann.match->GetOpponent()) << "a bot has an account";
    ann.match->Abort();
    EXPECT_EQ(ann.GetState(), "Ended");
    ann.match->StartMatching();
    EXPECT_EQ(ann.GetState(), "Ended") << "an ended life cycle has begun again";
    EXPECT_TRUE(log.Contains("Ignoring state change to S1GetMatchServerState since context is set to S7EndedState"));
}

TEST_F(LifeCycleTest, FriendsCanBeChallenged)
{
    BefriendAndComeOnline();
    ann.Start().ChallengeFriend(bob.id);
    Run(1);
    EXPECT_EQ(ann.GetState(), "Challenging");
    const auto challenges = Ask(bob, RequestListChallenges())->challenges;
    ASSERT_EQ(challenges.size(), 1u);
    EXPECT_EQ(challenges[0].challengerUserId, ann.id);
    EXPECT_EQ(challenges[0].language, "sv");
    bob.Start().DeclineChallenge(ann.id);
    Run(1);
    EXPECT_EQ(ann.GetState(), "ChallengeDeclined");
    EXPECT_EQ(bob.GetState(), "ChallengeDeclined");

    ann.Start().ChallengeFriend(bob.id);
    Run(1);
    RequestWithdrawChallenge withdrawal;
    withdrawal.friendUserId = bob.id;
    EXPECT_TRUE(Ask(ann, withdrawal));
    bob.Start().AcceptChallenge(ann.id);
    Run(1);
    EXPECT_EQ(bob.match->GetStateErrorDescription()->type, StateErrorType::ServiceDown)
        << "a withdrawn challenge was accepted";

    ann.Start().ChallengeFriend(bob.id);
    Run(1);
    // The new executor wraps the old one, which is read before the assignment replaces it. The
    // backend accepts the challenge at the first request, so the repeated one must succeed
    // although the challenge is no longer open.
    bob.queue->Executor = std::make_shared<AnswerLosingNetwork>(bob.queue->Executor);
    bob.Start().AcceptChallenge(ann.id);
    EXPECT_TRUE(BothReachARoom()) << "a challenge can't be accepted again after the first answer was lost";
    // Ann leaves the room by starting anew, but Bob's life cycle is still in the match.
    ann.Start().ChallengeFriend(bob.id);
    Run(1);
    EXPECT_EQ(ann.GetState(), "ChallengeDeclined") << "a player was challenged during a match";
}

TEST_F(LifeCycleTest, AWithdrawalDoesntEndALaterChallenge)
{
    BefriendAndComeOnline();
    ann.Start().ChallengeFriend(bob.id);
    RequestWithdrawChallenge withdrawal;
    withdrawal.friendUserId = bob.id;
    // No time passes between the first challenge, its withdrawal and the second challenge, so the
    // test depends on the withdrawal being matched to the right one.
    MatchRequestQueue::Current().Send(*ann.queue, withdrawal, /*receiver=*/nullptr); // withdraws the first challenge
    ann.Start().ChallengeFriend(bob.id);
    Run(1);
    EXPECT_EQ(Ask(bob, RequestListChallenges())->challenges.size(), 1u) << "the second challenge was withdrawn, too";
    bob.Start().AcceptChallenge(ann.id);
    EXPECT_TRUE(BothReachARoom());
}

// Requests are sent one after the other, and each may take seconds. A player who starts and cancels several searches
// must not wait for all of them.
TEST_F(LifeCycleTest, CancelledSearchesDontDelayTheNext)
{
    struct CountingNetwork : OstrelConnector::HttpExecutor {
        std::shared_ptr<OstrelConnector::HttpResponse> Request(const std::string& url, std::string body,
                                                               Headers headers) override
        {
            searches += url.ends_with(RequestMatchServer::Api.uri);
            return network->Request(url, std::move(body), std::move(headers));
        }
        std::shared_ptr<HttpExecutor> network;
        int searches = 0;
    };
    const auto counting = std::make_shared<CountingNetwork>();
    // The exchange installs the counter and hands it the former executor to forward to. All of
    // Ann's requests pass through it from here on, but only those for a match server are counted.
    counting->network = std::exchange(ann.queue->Executor, counting);
    BefriendAndComeOnline();
    bob.Start().ChallengeFriend(ann.id);
    Run(1);
    for (int i = 0; i < 5; ++i)
        ann.Start().StartMatching(); // cancels the search before
    ann.Start().DeclineChallenge(bob.id);
    ann.Start().StartMatching();
    EXPECT_TRUE(RunUntil([&] { return ann.GetState() == "ConnectedToRoom"; }));
    // Six searches are started, five in the loop and one after the decline. The four in the middle
    // are dropped before they are sent, while the decline, though also followed by a new start,
    // must still reach the backend.
    EXPECT_EQ(counting->searches, 2)
        << "the backend got other searches than the first, which was already sent, and the last";
    EXPECT_EQ(bob.GetState(), "ChallengeDeclined") << "the friend isn't told that the challenge was declined";
}

// First the match server doesn't answer, then the room server, and at last the backend.
TEST_F(LifeCycleTest, EndsWithAnErrorIfAServerDoesntAnswer)
{
    int answeringServers = 0, connections = 0;
    ann.onConnect = [&](TestConnection& connection) {
        // A connection that isn't connected here just stays silent. With one answering server, the
        // first connection (0 < 1) works, and the later ones, including all repeated tries, don't.
        if (connections++ < answeringServers) connection.ConnectToServer();
    };
    struct Case {
        int answeringServers; // 1: only the match server
        double seconds;       // that all tries take together
        std::string error;
    };
    for (const Case& c :
         {Case{0, 15, "S2ConnectToMatchServerState got timeout error after 2 tries (15sec at last try)"},
          Case{1, 50, "S4FirstConnectToRoomServerState got timeout error after 4 tries (20sec at last try)"}}) {
        SCOPED_TRACE(c.error);
        answeringServers = c.answeringServers;
        connections = 0;
        ann.Start(/*configuration=*/{}, WithBot).StartMatching();
        // Waits for the first connection that gets no answer, the first one in the first case and
        // the second in the other, as the timeout is measured from there.
        ASSERT_TRUE(RunUntil([&] { return connections > answeringServers; }));
        ExpectErrorAfter(c.seconds, c.error);
    }
    constexpr int AllAnswers = 1000; // more than come
    ann.queue->Executor = std::make_shared<AnswerLosingNetwork>(ann.queue->Executor, AllAnswers);
    ann.Start().StartMatching();
    ExpectErrorAfter(15, "could not get match server info from ostrel -> state timeout");
    ann.Start().ChallengeFriend(bob.id);
    ExpectErrorAfter(20, "could not get match server info from ostrel -> state timeout");
}

TEST_F(LifeCycleTest, SearchesAgainIfTheRoomIsGoneButNotForEver)
{
    struct Case {
        int goneRooms;    // before the first room that can be joined
        bool tellClients; // that the room is closed; otherwise the connection breaks
        std::string end;  // the client's state or error
    };
    // Together the cases show the limit: rooms that report being closed are tolerated twice and
    // end the search at the third, whereas even five broken connections don't.
    for (const Case& c :
         {Case{5, false, "ConnectedToRoom"}, Case{2, true, "ConnectedToRoom"},
          Case{3, true, "StateTimeout: S5WaitingForRoomInit got timeout error after max error strikes"}}) {
        int rooms = 0;
        ann.onConnect = [&](TestConnection& connection) {
            const bool isRoom = ann.GetState() == "Matched"; // otherwise it is the match server
            // Only room connections are counted, because the match server's return before the
            // increment. With two gone rooms, the counts 0 and 1 fail and 2 connects.
            if (!isRoom || rooms++ == c.goneRooms) return connection.ConnectToServer();
            connection.PretendConnected();
            c.tellClients ? connection.Receive({MessageType::RoomClosed, {}}) : connection.Break();
        };
        ann.Start(/*configuration=*/{}, WithBot).StartMatching();
        Run(3);
        EXPECT_EQ(ann.GetError(), c.end) << c.goneRooms << " rooms are gone";
    }
}

TEST_F(LifeCycleTest, AResumedGameReconnectsToItsMatchButEndsItsSearch)
{
    Meet();
    for (const bool paused : {true, false}) {
        // OnPauseChanged is called directly here and not through a step of the player, so the test
        // itself has to make Ann's world the current one.
        const World::Scope scope(ann.world);
        ann.match->OnPauseChanged(paused);
        EXPECT_EQ(ann.GetState(), paused ? "ConnectedToRoom" : "ReconnectingToRoom");
    }
    EXPECT_TRUE(RunUntil([&] { return ann.GetState() == "ConnectedToRoom"; }));

    const World::Scope scope(bob.world);
    bob.Start().StartMatching();
    // Bob has had no step since his search began, so he is still without a match to return to, and
    // the resumed game ends with an error instead of reconnecting.
    bob.match->OnPauseChanged(/*paused=*/false);
    EXPECT_EQ(bob.GetError(), "ApplicationPaused: application returned from paused");
}

TEST_F(LifeCycleTest, KeepsTheReferenceOfAServersError)
{
    Meet();
    const std::string reference = "E-17";
    ann.connection.lock()->Receive({MessageType::GeneralErrorTerminate, {reference.begin(), reference.end()}});
    Run(0.1);
    EXPECT_EQ(ann.GetError(), "ServerError: server sent general error with reference 'E-17'");
    EXPECT_EQ(ann.match->GetStateErrorDescription()->stateErrorReference, reference);
}

TEST_F(LifeCycleTest, ADamagedMessageEndsTheSearchButNotTheMatch)
{
    ann.Start().StartMatching();
    Run(1);
    // Bob hasn't started and a second is too short for a bot, so Ann is still searching and this
    // is her connection to the match server.
    ann.connection.lock()->Receive({MessageType::MatchFound, {'{'}}); // no complete JSON
    Run(0.1);
    EXPECT_EQ(ann.GetError(), "StateError: server sent 'MatchFound' and caused the state error");

    // Begins new life cycles, as Ann's last one has ended with the error.
    Meet();
    ann.connection.lock()->Receive({MessageType::StateData, {1, 2, 3}});
    Run(0.1);
    // Neither an error nor ReconnectingToRoom: the unreadable state costs the client nothing but
    // that message.
    EXPECT_EQ(ann.GetState(), "ConnectedToRoom");
}
