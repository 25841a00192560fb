#pragma once

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/QueueExecutor.h"
#include "connector/UserRequests.h"
#include "peers/backend/BackendExecutor.h"
#include "peers/realtime/InProcessConnection.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "realtime/states/StateContext.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

// A text that tests send as a state of the room, or as a broadcast.
struct Line : IProtoObject {
    Line() = default;
    explicit Line(std::string text) : text(std::move(text)) {}
    void FromBytes(std::span<const uint8_t> bytes) override { text.assign(bytes.begin(), bytes.end()); }
    std::vector<uint8_t> ToBytes() const override { return {text.begin(), text.end()}; }
    std::string text;
};

// A client's search for an opponent runs its sequences on this component.
class SequenceOwner : public Component {
    PUBLISH(SequenceOwner, Component)
};

// A connection to a server in this process. Tests can change what `Connect` does, and act as the server.
struct TestConnection : InProcessConnection {
    using InProcessConnection::InProcessConnection;
    void Connect() override { onConnect(*this); }
    void ConnectToServer() { InProcessConnection::Connect(); }
    // Connects to no server, so that all messages come from the test.
    void PretendConnected() { SetState(OstrelRTP::ConnectionState::Connected); }
    void Break() { OnClose(OstrelRTP::ConnectionState::Failed); }
    void Receive(OstrelRTP::Message message) { m_messageHandler->ReceivedMessage(std::move(message)); }
    std::function<void(TestConnection&)> onConnect = &TestConnection::ConnectToServer;
};

// A client in a world of its own, without screens. It is logged in to the backend, and `Start` begins its way into a
// match.
class Player : public Object {
public:
    using Parameters = std::map<std::string, std::string>;

    Player(std::shared_ptr<Backend> backend, const std::string& name)
        : m_backend(std::move(backend)), m_sequenceOwner(SceneObject::Create("sequences").AddComponent<SequenceOwner>())
    {
        const OstrelConnector::ConnectorSettings& settings = OstrelConnector::ConnectorSettings::Current();
        queue = std::make_unique<OstrelConnector::QueueExecutor>(
            "http://localhost/api/", settings.applicationKey, /*persistence=*/nullptr,
            std::make_shared<BackendExecutor>(m_backend),
            OstrelConnector::Encryption::StringToByteArray(settings.sharedKey));
        queue->Version = "1.0.0";
        const auto user = m_backend->GetPlayers().LogIn(m_backend->GetPlayers().Create(name));
        queue->UserId = id = user->userId;
        queue->Session = user->session;
    }

    // Makes the client use match servers within this process, each through a `TestConnection`.
    void PlayInProcess()
    {
        const World::Scope scope(world);
        const std::shared_ptr<RealtimeServers> servers(m_backend, &m_backend->GetRealtimeServers());
        OstrelRTP::StateContext::ConnectionMaker = [this, servers](const OstrelRTP::ConnectionParameters& parameters) {
            const auto made = std::make_shared<TestConnection>(servers, parameters);
            made->onConnect = onConnect;
            connection = made;
            return made;
        };
    }

    // Makes a life cycle, which the test then tells to look for an opponent or to meet a friend. Records what the room
    // sends as "line".
    OstrelRTP::RtpLifeCycleHandler& Start(OstrelRTP::RtpConfiguration configuration = {},
                                          Parameters parameters = {{"language", "sv"}})
    {
        const World::Scope scope(world);
        match = std::make_unique<OstrelRTP::RtpLifeCycleHandler>(m_sequenceOwner, *queue, "game", "tag",
                                                                 std::move(parameters), std::move(configuration));
        const auto room = match->GetRoomHandler();
        room->AddBroadcastListener("line", this, &Player::OnBroadcast);
        room->AddStateListener("line", this, &Player::OnState);
        return *match;
    }

    void Step(double seconds)
    {
        const World::Scope scope(world);
        queue->Pump();
        world.Step(seconds);
        if (match) match->Pump();
    }
    // Calls the action with the match's room, in the client's world.
    void Do(const std::function<void(OstrelRTP::IRoomHandler&)>& action)
    {
        const World::Scope scope(world);
        action(*match->GetRoomHandler());
    }
    // Broadcasts the text to the opponent.
    void Say(const std::string& text)
    {
        Do([&](OstrelRTP::IRoomHandler& room) { room.Broadcast("line", Line(text), /*excludeMyself=*/true); });
    }
    // Returns how far the life cycle is, such as "ConnectedToRoom".
    std::string GetState() const { return EnumeratorName(match->GetProcessState()); }
    // Returns why the life cycle has failed. If it hasn't, returns its state.
    std::string GetError() const
    {
        const auto error = match->GetStateErrorDescription();
        return error ? EnumeratorName(error->type) + ": " + error->message : GetState();
    }

    World world;
    int64_t id = 0;
    std::unique_ptr<OstrelConnector::QueueExecutor> queue;
    std::unique_ptr<OstrelRTP::RtpLifeCycleHandler> match;
    std::weak_ptr<TestConnection> connection; // the latest one
    // What the next connections do when they have to connect.
    std::function<void(TestConnection&)> onConnect = &TestConnection::ConnectToServer;
    std::vector<std::string> receivedBroadcasts;
    std::vector<std::string> receivedStates;

private:
    void OnBroadcast(const Line& line) { receivedBroadcasts.push_back(line.text); }
    void OnState(const Line& line) { receivedStates.push_back(line.text); }

    const std::shared_ptr<Backend> m_backend;
    Component& m_sequenceOwner;
};

// Sends the request and waits for the answer. Returns null if the backend has refused it.
template <class TRequest>
std::shared_ptr<typename TRequest::ResponseType> Ask(Player& player, TRequest request)
{
    std::shared_ptr<typename TRequest::ResponseType> answer;
    bool isAnswered = false;
    player.queue->QueueRequest(std::move(request), [&](const auto& reply, const auto&) {
        answer = reply;
        isAnswered = true;
    });
    while (!isAnswered)
        player.Step(0.1);
    return answer;
}
