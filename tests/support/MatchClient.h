#pragma once

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/LocalGamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "peers/LocalPeers.h"
#include "peers/realtime/InProcessConnection.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "realtime/states/StateContext.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "tests/support/LayWord.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

// The game on one device, logged in, for matches against another `MatchClient`. It records what it shows at the begin
// of every turn.
class MatchClient : public Object {
public:
    // Logs in as a new player. Starts a backend of its own if none is given.
    explicit MatchClient(const std::string& name, std::shared_ptr<Backend> sharedBackend = nullptr)
    {
        const World::Scope scope(world);
        if (sharedBackend) LocalPeers::Join(std::move(sharedBackend));
        backend = LocalPeers::Current().GetBackend();
        id = backend->GetPlayers().Create(name);
        backend->GetPlayers().WriteDocument(id, "private_client_read_write_type", R"({"TutorialPlayed":true})");
        RecordingDevice::Current().id = name;
        SceneObject::Instantiate("game_system").KeepAcrossScenes();
        bool isLoggedIn = false;
        UserMethods::OnLogin().Add(this, [&](TarnwickUser&) { isLoggedIn = true; });
        if (!world.RunUntil([&] { return isLoggedIn; }, 1)) throw std::runtime_error("the login failed");
        UserMethods::OnLogin().Remove(this);

        // This pointer also keeps the backend alive.
        const std::shared_ptr<RealtimeServers> servers(backend, &backend->GetRealtimeServers());
        OstrelRTP::StateContext::ConnectionMaker = [this, servers](const OstrelRTP::ConnectionParameters& server) {
            const auto connection = std::make_shared<Connection>(servers, server);
            connection->isOffline = m_isOffline;
            connection->getDelay = getDelay;
            connection->client = this;
            connection->outgoing.clock = connection->incoming.clock = &servers->tick;
            m_connection = connection;
            return connection;
        };
    }

    // Calls the action in the client's world, in which all code of its game has to run.
    void Do(const std::function<void()>& action)
    {
        const World::Scope scope(world);
        action();
    }
    void Step(double seconds)
    {
        DeliverMessages();
        Do([&] { world.Step(seconds); });
    }
    // Delivers the messages whose delay is over, in both directions. This goes on while the device sleeps.
    void DeliverMessages()
    {
        if (const auto connection = m_connection.lock()) Do([&] { connection->DeliverDue(); });
    }

    // Loses the connection. What `lastAction` sends still reaches the server, but its answer doesn't reach the client.
    void GoOffline(const std::function<void()>& lastAction = [] {})
    {
        m_isOffline = true;
        const auto connection = m_connection.lock();
        if (!connection) return Do(lastAction);
        const auto clientsHandler = connection->Exchange(std::make_shared<IgnoringHandler>());
        Do(lastAction);
        connection->Exchange(clientsHandler);
        Do([&] { connection->Break(); });
    }
    void GoOnline() { m_isOffline = false; }
    bool IsOffline() const { return m_isOffline; }
    // Returns the delay of each message in milliseconds. Set this function before the client connects. Without it,
    // messages arrive within the call that sends them.
    std::function<int64_t()> getDelay;
    // Returns further messages, such as no match can send, that arrive just before the given one from the room. Needs
    // `getDelay`.
    std::function<std::vector<OstrelRTP::Message>(const OstrelRTP::Message&)> makeImpossible;

    // ---- before the match ----

    // `boosters`: the names of the player's cards, such as "spark,muse".
    void FindOpponent(const std::string& boosters = "")
    {
        Do([&] {
            OstrelRTP::RtpHost::Instance()->StartNewMatchingLifecycle({{"language", "en"}, {"boosters", boosters}});
        });
    }
    // Returns the state of the search for an opponent, such as "ConnectedToRoom".
    std::string GetProcess()
    {
        const World::Scope scope(world);
        return EnumeratorName(OstrelRTP::RtpHost::Instance()->GetActiveLifeCycleHandler()->GetProcessState());
    }
    // Opens the match that the client has found, and records it from now on.
    void EnterMatch()
    {
        Do([&] {
            Scenes::Load("Board");
            world.Step(0);
            flow = GameFlow::Instance();
            turns.clear();
            begunTurns.clear();
            endedTurns.clear();
            flow->OnTurnBegin.Add(this, &MatchClient::OnTurnBegin);
            flow->OnTurnEnd.Add(this, [this](const Turn& turn) { endedTurns.push_back(turn.m_index); });
            flow->OnGameOver.Add(this, [this] { isOver = true; });
        });
    }

    // ---- in the match ----

    // Lays the first move that the solver finds for whoever's turn it is, and submits it.
    void PlayWord()
    {
        LayWord([this] { flow->SubmitLocalPlayer(flow->GetCurrentTurn()->m_playerId, /*timeRanOut=*/false); });
    }
    // Submits the tiles that the client's player has laid.
    void SubmitMove() { flow->SubmitLocalPlayer(id, /*timeRanOut=*/false); }
    void LayWord(std::function<void()> next = [] {}) { ::LayWord(*flow, std::move(next)); }

    // Lists everything on which both devices must agree. "?" marks a tile that isn't locked yet, "!" a used bonus.
    std::string Describe() const
    {
        std::string text = "board";
        for (const Ref<BoardSquare>& square : flow->GetGameBoard().GetAllBoardSquares()) {
            if (const ActiveLetterTile* tile = square->GetCurrentTile())
                text += " " + Describe(*tile->GetTile()) + (tile->IsLockedOnBoard() ? "" : "?");
            text += square->IsBonusUsed() ? "!" : ".";
        }
        const GameState& state = flow->GetGameState();
        for (const int64_t player : {state.player1Id, state.player2Id}) {
            const GamePlayer& seated = *flow->GetGamePlayerWithId(player);
            text += "\nscore " + std::to_string(seated.GetScore()) + " hand";
            std::vector<std::string> hand; // sorted, as the devices may show a hand in different orders
            for (const auto& tile : seated.GetPlayerHand().GetAllTiles())
                hand.push_back(Describe(*tile));
            std::ranges::sort(hand);
            for (const std::string& tile : hand)
                text += " " + tile;
        }
        text += "\nbag " + std::to_string(flow->GetTileBag().GetTileBagLastId());
        for (const auto& tile : flow->GetTileBag().GetTilesInBag())
            text += " " + std::to_string(tile->m_id);
        return text;
    }

    World world;
    std::shared_ptr<Backend> backend;
    int64_t id = 0;
    Ref<GameFlow> flow;
    // Called when the turn of the client's player begins.
    std::function<void()> onOwnTurn = [this] { PlayWord(); };
    std::map<int, std::string> turns; // `Describe()` at the begin of each turn, by its index
    std::vector<int> begunTurns;
    std::vector<int> endedTurns;
    bool isOver = false;

private:
    // Drops all that the server sends.
    struct IgnoringHandler : OstrelRTP::MessageHandler {
        void ReceivedMessage(OstrelRTP::Message) override {}
        void OnStateChange(OstrelRTP::ConnectionState) override {}
    };
    // Delayed messages in one direction. They arrive in their order, or are lost with the connection.
    struct DelayedMessages {
        void Add(std::function<void()> deliver, int64_t delay)
        {
            const int64_t earliest = messages.empty() ? 0 : messages.back().first;
            messages.emplace_back(std::max(earliest, *clock + delay), std::move(deliver));
        }
        void DeliverDue()
        {
            while (!messages.empty() && messages.front().first <= *clock) {
                const auto deliver = std::move(messages.front().second);
                messages.pop_front();
                deliver();
            }
        }
        const int64_t* clock = nullptr; // of the servers, in milliseconds
        std::deque<std::pair<int64_t, std::function<void()>>> messages;
    };
    // A connection to the match server that may be offline, and delays messages if `getDelay` is set.
    struct Connection : InProcessConnection {
        // Delays the messages from the room, and adds the impossible ones.
        struct DelayingHandler : OstrelRTP::MessageHandler {
            DelayingHandler(std::shared_ptr<MessageHandler> next, Connection& connection)
                : next(std::move(next)), connection(connection)
            {
            }
            void ReceivedMessage(OstrelRTP::Message message) override
            {
                const int64_t delay = connection.getDelay();
                if (connection.client->makeImpossible)
                    for (const OstrelRTP::Message& impossible : connection.client->makeImpossible(message))
                        connection.incoming.Add([this, impossible] { next->ReceivedMessage(impossible); }, delay);
                connection.incoming.Add([this, message] { next->ReceivedMessage(message); }, delay);
            }
            void OnStateChange(OstrelRTP::ConnectionState state) override
            {
                if (state != OstrelRTP::ConnectionState::Connected) connection.incoming.messages.clear();
                next->OnStateChange(state);
            }
            std::shared_ptr<MessageHandler> next;
            Connection& connection;
        };

        using InProcessConnection::InProcessConnection;
        void Connect() override
        {
            if (isOffline) return;
            if (getDelay) m_messageHandler = std::make_shared<DelayingHandler>(std::move(m_messageHandler), *this);
            InProcessConnection::Connect();
        }
        void SendMessage(OstrelRTP::Message message) override
        {
            if (!getDelay) return InProcessConnection::SendMessage(std::move(message));
            outgoing.Add([this, message] { InProcessConnection::SendMessage(message); }, getDelay());
        }
        void DeliverDue()
        {
            outgoing.DeliverDue();
            incoming.DeliverDue();
        }
        // Sets who gets the messages from the room, and returns who got them before.
        std::shared_ptr<OstrelRTP::MessageHandler> Exchange(std::shared_ptr<OstrelRTP::MessageHandler> handler)
        {
            return std::exchange(m_messageHandler, std::move(handler));
        }
        void Break() { OnClose(OstrelRTP::ConnectionState::Failed); }
        bool isOffline = false;
        std::function<int64_t()> getDelay;
        MatchClient* client = nullptr;
        DelayedMessages outgoing, incoming;
    };

    static std::string Describe(const Tile& tile)
    {
        return std::to_string(tile.m_id) + static_cast<char>(tile.m_letter) + std::to_string(tile.m_owner);
    }
    void OnTurnBegin(const Turn& turn)
    {
        turns[turn.m_index] = Describe();
        begunTurns.push_back(turn.m_index);
        if (turn.m_playerId == id) onOwnTurn();
    }

    std::weak_ptr<Connection> m_connection; // the latest
    bool m_isOffline = false;
};
