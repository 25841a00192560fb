/*
 * Drives a room handler without a network: the tests hand it messages as if a connection had
 * received them, and a callback collects what it sends. States and broadcasts are plain texts, so
 * their bytes are easy to predict. The helpers build the room's messages with FlatBuffers, and the
 * fixture holds the handler, its outgoing messages, a listener and the captured log. The tests
 * cover versions of states, faulty listeners, resending after a new connection, members and
 * damaged input.
 */
#include "platform/log/Log.h"
#include "platform/objects/World.h"
#include "realtime/room/RoomHandler.h"
#include "realtime/schema/Tables.h"
#include "realtime/schema/room_generated.h"

#include <gtest/gtest.h>

using namespace OstrelRTP;

namespace {

// A state or broadcast that is only a text. "unreadable" can't be read.
struct Text : IProtoObject {
    Text() = default;
    explicit Text(std::string text) : text(std::move(text)) {}
    void FromBytes(std::span<const uint8_t> bytes) override
    {
        // The text is assigned before the check, so an object whose parsing failed still holds
        // "unreadable".
        text.assign(bytes.begin(), bytes.end());
        if (text == "unreadable") throw std::runtime_error("unreadable");
    }
    // The bytes are the characters alone, with no length or terminator, which is why FromBytes can
    // take the whole span as the text.
    std::vector<uint8_t> ToBytes() const override { return {text.begin(), text.end()}; }
    std::string text;
};

struct Listener : Object {
    void OnText(const Text& text) { heard.push_back(text.text); }
    void Throw(const Text&) { throw std::runtime_error("a listener's fault"); }
    // Texts in the order in which they arrived. Throw adds nothing here, so only calls of OnText
    // can be counted.
    std::vector<std::string> heard;
};

// A state as the room sends it; `cacheKey` is its version.
struct Child {
    std::string key;
    int64_t cacheKey;
    std::string data;
};

// Returns an offset into the builder, not a finished buffer, so that the same states can stand
// alone in StateData or inside a larger table in Initialize.
flatbuffers::Offset<StateProto> Write(flatbuffers::FlatBufferBuilder& builder, const std::vector<Child>& children)
{
    std::vector<flatbuffers::Offset<ChildStateProto>> written;
    for (const Child& child : children) {
        const std::vector<uint8_t> data(child.data.begin(), child.data.end());
        // Each child is complete before the outer table is begun, because FlatBuffers can't build
        // one table while another is open.
        written.push_back(CreateChildStateProtoDirect(builder, child.key.c_str(), child.cacheKey, &data));
    }
    return CreateStateProtoDirect(builder, &written);
}

Message StateData(const std::vector<Child>& children)
{
    flatbuffers::FlatBufferBuilder builder;
    return {MessageType::StateData, FinishTable(builder, Write(builder, children))};
}

// The room's first message over a connection. `received` is the number of the client's messages that the room has.
Message Initialize(const std::vector<Child>& children, int received)
{
    flatbuffers::FlatBufferBuilder builder;
    // States and handle are written first and into the same builder, as the offsets in the outer
    // table are only valid there.
    const auto states = Write(builder, children);
    const auto handle = CreateRoomPlayerHandleProto(builder, received);
    return {MessageType::RoomInitialize, FinishTable(builder, CreateRoomInitializeProto(builder, states, handle))};
}

class RoomHandlerTest : public testing::Test {
protected:
    using Heard = std::vector<std::string>;

    Log::Capture log;
    std::vector<Message> sent;
    // The callback writes to `sent`, which is declared earlier and thus destroyed later than the
    // room. The listener is declared last and goes first.
    RoomHandler room{[this](Message message) { sent.push_back(std::move(message)); }};
    Listener listener;
};

} // namespace

TEST_F(RoomHandlerTest, DeliversStatesThatHaveChanged)
{
    room.AddStateListener("a", &listener, &Listener::OnText);
    // Both states are new, but only "a" has a listener; "b" leaves a line in the log instead.
    room.OnConnectionReceivedMessage(StateData({{"a", 1, "one"}, {"b", 1, "other"}}));
    room.OnConnectionReceivedMessage(StateData({{"a", 1, "repeated"}})); // the same version again
    EXPECT_EQ(listener.heard, Heard{"one"});
    EXPECT_TRUE(log.Contains("identical cache key (1)"));
    EXPECT_TRUE(log.Contains("'b' that had no listeners"));

    // The first message of a connection passes the same check of versions: "a" rises from 1 to 2
    // and is delivered, while the listener hears nothing new for "b".
    room.OnConnectionReceivedMessage(Initialize({{"a", 2, "two"}, {"b", 1, "other"}}, /*received=*/0));
    EXPECT_EQ(listener.heard, (Heard{"one", "two"}));
    EXPECT_EQ(room.StateKeys(), (Heard{"a", "b"}));
    EXPECT_EQ(room.GetCurrentState<Text>("a")->text, "two");
    // An unknown key gives an empty result here, and the given fallback in the overload with two
    // arguments.
    EXPECT_FALSE(room.GetCurrentState<Text>("c"));
    EXPECT_EQ(room.GetCurrentState("c", Text("otherwise")).text, "otherwise");

    room.RemoveStateListener("a", &listener, &Listener::OnText);
    // The state is kept though nobody listens any more: the listener stays at two texts, yet the
    // current state reads "three".
    room.OnConnectionReceivedMessage(StateData({{"a", 3, "three"}}));
    EXPECT_EQ(listener.heard.size(), 2u);
    EXPECT_EQ(room.GetCurrentState<Text>("a")->text, "three");
}

TEST_F(RoomHandlerTest, DeliversStatesInSpiteOfFaultyListenersAndStates)
{
    Listener second;
    room.AddStateListener("a", &listener, &Listener::Throw);
    room.AddStateListener("a", &second, &Listener::OnText);
    room.AddStateListener("b", &second, &Listener::OnText);
    {
        // This listener is gone before the message arrives. The handler has to notice that, since
        // a call through the old pointer would reach a dead object.
        Listener destroyed;
        room.AddStateListener("a", &destroyed, &Listener::Throw);
    }
    // One message with three obstacles: the first listener throws at each "a", "b" can't be
    // parsed, and a newer "a" follows. The second listener must still get both versions of "a", in
    // order.
    room.OnConnectionReceivedMessage(StateData({{"a", 1, "one"}, {"b", 1, "unreadable"}, {"a", 2, "two"}}));
    EXPECT_EQ(second.heard, (Heard{"one", "two"}));
}

TEST_F(RoomHandlerTest, SendsMissedMessagesAgain)
{
    constexpr bool ToAll = false; // `excludeMyself`
    constexpr bool ToOthers = true;
    room.Broadcast("greeting", Text("to all"), ToAll);
    EXPECT_TRUE(sent.empty()) << "sent before the room has told how many messages it has";
    // The count of 0 tells the client that its broadcast hasn't arrived, so the message held back
    // goes out now, ahead of the two that follow.
    room.OnConnectionReceivedMessage(Initialize(/*children=*/{}, /*received=*/0));
    room.Broadcast("greeting", Text("to others"), ToOthers);
    // Both states travel in a single message. That is why three messages are expected and not
    // four.
    room.UpdateStates({{"a", Text("one")}, {"b", Text("two")}});
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0].type, MessageType::Broadcast);
    EXPECT_EQ(sent[1].type, MessageType::BroadcastOthers);
    EXPECT_EQ(sent[2].type, MessageType::StateUpdate);
    EXPECT_EQ(ReadTable<StateProto>(sent[2].content).ChildStates()->size(), 2u);

    // From here on the handler must wait again: until the next RoomInitialize it can't know which
    // messages were lost with the old connection.
    room.OnConnectionReplaced();
    room.Broadcast("greeting", Text("while away"), ToOthers);
    // The room has received only the first message. So the client sends the other two again, and then the new one.
    room.OnConnectionReceivedMessage(Initialize(/*children=*/{}, /*received=*/1));
    // Three messages were sent before. The count of 1 covers the first, so the second and third
    // are repeated and the one written while away follows: 3 + 2 + 1 = 6.
    ASSERT_EQ(sent.size(), 6u);
    EXPECT_EQ(sent[3].content, sent[1].content) << "the second message wasn't sent again";
    EXPECT_EQ(sent[4].content, sent[2].content) << "the third message wasn't sent again";

    // A room sends broadcasts on as they are.
    room.AddBroadcastListener("greeting", &listener, &Listener::OnText);
    room.OnConnectionReceivedMessage(sent[0]);
    // The handler delivers a BroadcastOthers message like any other, even one that it sent itself.
    // Leaving out the sender is thus not done on the receiving side.
    room.OnConnectionReceivedMessage(sent[1]);
    EXPECT_EQ(listener.heard, (Heard{"to all", "to others"}));
}

TEST_F(RoomHandlerTest, KnowsItsMembers)
{
    // Before the first RoomStatus no player is known, and the result is empty rather than a
    // default status.
    EXPECT_FALSE(room.GetPlayerStatus("7"));
    flatbuffers::FlatBufferBuilder builder;
    std::vector players{CreatePlayerStatusProtoDirect(builder, "7", PlayerConnectionStatusProto::Disconnected,
                                                      /*connection_latency=*/30)};
    room.OnConnectionReceivedMessage(
        {MessageType::RoomStatus, FinishTable(builder, CreateRoomStatusProtoDirect(builder, "room", &players))});
    EXPECT_EQ(room.GetPlayerStatus("7")->status, ConnectionStatus::Disconnected);
    EXPECT_EQ(room.GetPlayerStatus("7")->latency, 30);
    EXPECT_FALSE(room.GetPlayerStatus("8"));
}

TEST_F(RoomHandlerTest, DamagedMessagesAreErrors)
{
    // Read as a FlatBuffer, the first four bytes are an offset of 0x04030201, or 67,305,985, far
    // beyond the end of eight bytes. The error must reach the caller as an exception.
    for (const auto type : {MessageType::RoomInitialize, MessageType::RoomClosed, MessageType::RoomStatus,
                            MessageType::RoomPlayerHandle, MessageType::StateData, MessageType::Broadcast})
        EXPECT_THROW(room.OnConnectionReceivedMessage({type, {1, 2, 3, 4, 5, 6, 7, 8}}), std::runtime_error);
}
