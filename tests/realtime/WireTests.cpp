/*
 * Fixes the bytes of the realtime protocol, from single numbers through encrypted frames to typed
 * messages and the JSON inside them. The helpers turn hex literals into byte vectors and back, so
 * that expectations stay readable. The encryption tests share one key and one base nonce, and a
 * holder moves on with each frame it processes, so the order of calls on one holder is part of
 * what they expect.
 */
#include "platform/crypto/Encoding.h"
#include "realtime/connection/BitUtil.h"
#include "realtime/connection/EncryptionHolder.h"
#include "realtime/connection/Message.h"
#include "realtime/room/RoomModels.h"

#include <gtest/gtest.h>

using namespace OstrelRTP;

namespace {

// The string gets a name first, because both iterators must come from the same object.
std::vector<uint8_t> Bytes(std::string_view hex)
{
    const std::string bytes = FromHex(hex).value();
    return {bytes.begin(), bytes.end()};
}

std::string Hex(const std::vector<uint8_t>& bytes)
{
    return ToHex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

// Each value takes 8 bytes, high byte first, so `Longs({1})` is seven zero bytes and then 01.
std::vector<uint8_t> Longs(std::initializer_list<int64_t> values)
{
    std::vector<uint8_t> bytes(8 * values.size());
    size_t offset = 0;
    for (const int64_t value : values) {
        BitUtil::WriteLong(bytes, offset, value);
        offset += 8;
    }
    return bytes;
}

// The frames expected below hold only for this key and nonce.
const std::vector<uint8_t> Key = Bytes("000102030405060708090a0b0c0d0e0f");
const std::vector<uint8_t> BaseNonce = Bytes("0102030405060708");
constexpr bool Encrypts = true; // for `EncryptionHolder`
constexpr bool Decrypts = false;

} // namespace

TEST(BitUtil, NumbersAreBigEndianAndSigned)
{
    // The upper four bytes count 4'294'967'296 each, so 1 and 2 give 4'294'967'298.
    EXPECT_EQ(BitUtil::ReadLong(Bytes("0000000100000002"), 0), 4'294'967'298);
    EXPECT_EQ(BitUtil::ReadLong(Bytes("fffffffffffffffe"), 0), -2);
    EXPECT_EQ(BitUtil::ReadShort(Bytes("00fffe"), 1), -2);
    EXPECT_EQ(BitUtil::ReadUShort(Bytes("fffe"), 0), 65534);
    EXPECT_EQ(BitUtil::ReadInt(Bytes("80000000"), 0), std::numeric_limits<int32_t>::min());
    std::vector<uint8_t> buffer(4);
    // The top byte 01 is dropped; 02, 03 and 04 go to the positions 1 to 3.
    BitUtil::Write24Bit(buffer, 1, 0x01020304);
    EXPECT_EQ(Hex(buffer), "00020304") << "more than the low 24 bits were written";
    // 40'000 doesn't fit into 16 signed bits and wraps to 40'000 - 65'536 = -25'536.
    BitUtil::WriteShort(buffer, 0, static_cast<int16_t>(40'000));
    EXPECT_EQ(BitUtil::ReadShort(buffer, 0), -25'536);
}

// These bytes must not change, since released clients and servers exchange them.
TEST(EncryptionHolder, GivesTheBytesThatServersAndClientsExpect)
{
    EncryptionHolder server(Encrypts, Key, BaseNonce);
    // The time in the server's handshake.
    EXPECT_EQ(Hex(server.Process(Longs({50'000}))), "894fa7ef9a522eeb25c7a35d6c5b1142e7aefebbf2663cbd");
    // The server's second frame: 2 bytes of type, 16 of content and 16 of tag make 34.
    const Message timeData{MessageType::KeepAlive, Longs({1000, 50'000})};
    EXPECT_EQ(Hex(server.Process(timeData.GetRawMessage())),
              "e8bb85da3a83a2a473efb5b1a7ec554b136f930d9d8885a7eb6aa9c6def48e4ec57e");

    // A new holder begins at the first frame again, whatever the server has sent.
    EncryptionHolder client(Encrypts, Key, BaseNonce);
    Message keepAlive{MessageType::KeepAlive, Longs({1000})};
    keepAlive.content.resize(10); // with a latency of 0
    EXPECT_EQ(Hex(client.Process(keepAlive.GetRawMessage())),
              "894fa7ef9a52edbb828ed17a341665dc86a9c58eb9d4f2891a228a25");
    // Without content, the type alone is still a frame: 2 + 16 = 18 bytes.
    EXPECT_EQ(Hex(client.Process(Message{MessageType::StateRequest, {}}.GetRawMessage())),
              "e8de82078cb306b328992760b86759874cf7");
}

TEST(EncryptionHolder, RefusesChangedSkippedAndShortFrames)
{
    EncryptionHolder sender(Encrypts, Key, BaseNonce);
    const std::vector<uint8_t> first = sender.Process(Longs({1}));
    const std::vector<uint8_t> second = sender.Process(Longs({2}));
    // Each call makes a new receiver, which expects a sender's first frame, so no attempt affects
    // the next.
    const auto receive = [](std::vector<uint8_t> frame) { EncryptionHolder(Decrypts, Key, BaseNonce).Process(frame); };
    EXPECT_NO_THROW(receive(first));
    EXPECT_THROW(receive(second), std::runtime_error) << "the second frame was accepted without the first";
    std::vector<uint8_t> changed = first;
    changed[3] ^= 1;
    EXPECT_THROW(receive(changed), std::runtime_error);
    EXPECT_THROW(receive({first.begin(), first.begin() + 15}), std::runtime_error); // shorter than a tag
    EXPECT_THROW(receive({}), std::runtime_error);

    EncryptionHolder holder(Encrypts, Key, BaseNonce);
    holder.BeforeFinal(1); // begins a frame of one byte
    // A wrong order of calls is a `logic_error`, unlike the `runtime_error` for bad bytes.
    EXPECT_THROW(holder.BeforeFinal(1), std::logic_error) << "a frame was started before the last one was done";
}

TEST(Message, HasATypeAndContent)
{
    // One byte can't hold the type, which takes two.
    EXPECT_THROW(Message::FromRaw(Bytes("01")), std::runtime_error);
    const Message message = Message::FromRaw(Bytes("0015ff"));
    EXPECT_EQ(message.type, MessageType::MatchFound);
    EXPECT_EQ(message.content, Bytes("ff"));
    // 0x0309 is 777. An unknown number is kept as it is, and its name is the number itself.
    EXPECT_EQ(EnumeratorName(Message::FromRaw(Bytes("0309")).type), "777") << "an unknown type has changed";
}

TEST(RoomModels, AreReadAsServersWriteThem)
{
    const std::string moved = R"({"ip":"10.0.0.7","port":4100})";
    const Message message{MessageType::RoomSwitchedServer, {moved.begin(), moved.end()}};
    EXPECT_EQ(message.ParseJsonContent<RoomSwitchedServerModel>().port, 4100);
    const auto room = ReadJson<RoomInitializationParameters>(
        R"({"gameType":"classic","validUntil":5000000000,"waitingForPlayers":true,"involvedPlayers":["1","2"],)"
        R"("roomSettings":{"language":"sv"}})");
    // This value needs more than 32 bits.
    EXPECT_EQ(room->validUntil, 5'000'000'000);
    EXPECT_EQ(room->involvedPlayers.size(), 2u);
    EXPECT_EQ(room->roomSettings.at("language"), "sv");
}
