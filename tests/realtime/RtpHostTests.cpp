/*
 * Plays matches between two clients in one process, each with its services in its own world,
 * joined by one shared backend. The fixture steps the two worlds in turn, so simulated time passes
 * for both at the same pace. Code that asks for the current world's services has to run inside a
 * World::Scope, or it could reach the wrong client. The tests record the reported process states
 * and the final state of a match, and compare them with what each player should see.
 */
#include "match/state/EndState.h"
#include "match/state/GameState.h"
#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/schema/match_generated.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/KestrinHost.h"
#include "services/RtpHost.h"
#include "services/player/TWPublicUserState.h"

#include <gtest/gtest.h>

using namespace OstrelRTP;

namespace {

// The game's services in a world of its own, logged in.
struct Client : Object {
    // Without a backend, the client starts one of its own.
    Client(const std::string& device, std::shared_ptr<Backend> backend)
    {
        // Joining comes first, so that the player created below ends up in the backend that both
        // clients share.
        if (backend) LocalPeers::Join(std::move(backend));
        KestrinHost& services = SceneObject::Create("services").AddComponent<KestrinHost>();
        host = &SceneObject::Create("realtime").AddComponent<RtpHost>();
        host->OnProcessStateChanged.Add(this, &Client::OnChange);

        LocalPeers::Current().GetBackend()->GetPlayers().Create(device);
        // The device takes the same id under which the player was just created. Only then does the
        // world run until the login is done, for at most 2 seconds.
        RecordingDevice::Current().id = device;
        const OstrelConnector::QueueExecutor& queue = services.QueueExecutor();
        EXPECT_TRUE(world.RunUntil([&] { return !queue.IsLoggedOut(); }, 2));
    }

    void Start()
    {
        const World::Scope scope(world);
        host->StartNewMatchingLifecycle({{"language", "sv"}});
        // The listener belongs to the room of the life cycle that was just started, so each start
        // has to add it again.
        GetRoom()->AddStateListener(EndState::GetEndStateId(), this, &Client::OnEnd);
    }
    // Needs an active life cycle: after an abort the handler is null and can't be followed to a
    // room.
    std::shared_ptr<IRoomHandler> GetRoom() const { return host->GetActiveLifeCycleHandler()->GetRoomHandler(); }
    void OnChange(RtpLifeCycleHandler& match) { states.push_back(match.GetProcessState()); }
    void OnEnd(const EndState& state) { endState = state; }

    // Declared before the other members, so it exists before the constructor creates the services
    // and is destroyed after the members below.
    World world;
    Ref<RtpHost> host;
    std::vector<ProcessState> states;
    std::optional<EndState> endState;
};

class RtpHostTest : public testing::Test {
protected:
    // Steps both worlds in turn.
    void Run(double seconds)
    {
        // Half a second takes about ten steps; as 0.05 has no exact binary form, the rounded sum
        // may allow one more.
        for (double passed = 0; passed < seconds; passed += 0.05)
            for (Client* client : {&ann, &bob}) {
                const World::Scope scope(client->world);
                client->world.Step(0.05);
            }
    }

    Log::Capture log;
    // Ann has to be declared before Bob, because his initialiser reads the backend from her
    // finished world.
    Client ann{"ann", /*backend=*/nullptr};
    // Uses Ann's backend.
    Client bob{"bob", [this] {
                   const World::Scope scope(ann.world);
                   return LocalPeers::Current().GetBackend();
               }()};
};

} // namespace

TEST_F(RtpHostTest, ReportsTheLatestLifeCycleOnly)
{
    using enum ProcessState;
    ann.Start();
    Run(0.5);
    // With nobody else in the backend looking for a match, Ann can't get beyond matching.
    EXPECT_EQ(ann.states, std::vector{Matching});
    ann.Start();
    Run(0.5);
    EXPECT_EQ(ann.states, (std::vector{Matching, Matching}))
        << "the start of the second life cycle wasn't reported, or the end of the first was";
    bob.Start();
    Run(2);
    EXPECT_EQ(ann.states.back(), ConnectedToRoom);
    Run(15); // the latency is logged from time to time
    EXPECT_TRUE(log.Contains("current room latency"));
    // The count is taken before the abort, so a single further report would show up as a
    // difference.
    const size_t reported = ann.states.size();
    ann.host->AbortActiveLifeCycleHandler();
    Run(0.5);
    EXPECT_EQ(ann.states.size(), reported) << "the end of an aborted life cycle was reported";
    EXPECT_FALSE(ann.host->GetActiveLifeCycleHandler());
}

TEST_F(RtpHostTest, AMatchEndsWithItsResultAndRewards)
{
    ann.Start();
    bob.Start();
    Run(2);
    {
        // Makes Bob's world the current one, so that KestrinHost::Instance() below gives his user
        // id and not Ann's.
        const World::Scope scope(bob.world);
        auto state = bob.GetRoom()->GetCurrentState<GameState>(GameState::GetGameStateId());
        ASSERT_TRUE(state);
        EXPECT_EQ(state->m_turnsToRun.size(), 10u);
        // Which of them became the first player isn't fixed, so the id decides whose status is set
        // to resigned.
        const bool bobBegins = state->player1Id == KestrinHost::Instance()->QueueExecutor().UserId;
        (bobBegins ? state->m_player1Status : state->m_player2Status) = PlayerGameStatusProto::Resigned;
        // Publishes the whole changed game state; the end of the match then follows from it while
        // both worlds run.
        bob.GetRoom()->UpdateState(GameState::GetGameStateId(), *state);
    }
    Run(1);
    ASSERT_TRUE(ann.endState && bob.endState);
    // Again either side may have won. If neither had, the second player would be taken for the
    // winner, and the check of the status below would fail.
    const bool annIsFirst = ann.endState->m_player1EndState.m_status == PlayerEndGameStatusProto::Won;
    const EndStateForPlayer& winner = annIsFirst ? ann.endState->m_player1EndState : ann.endState->m_player2EndState;
    const EndStateForPlayer& loser = annIsFirst ? ann.endState->m_player2EndState : ann.endState->m_player1EndState;
    EXPECT_EQ(winner.m_status, PlayerEndGameStatusProto::Won);
    EXPECT_GT(winner.m_gainedCoins, 0);
    EXPECT_GT(winner.m_newPublicClientUserState->userExperience, winner.m_prevPublicClientUserState->userExperience);
    EXPECT_EQ(loser.m_status, PlayerEndGameStatusProto::Resigned);
    EXPECT_EQ(loser.m_gainedCoins, 0);
    EXPECT_EQ(ann.states.back(), ProcessState::Ended);
}
