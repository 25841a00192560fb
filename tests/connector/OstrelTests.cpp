/*
 * Checks the parts that the queue builds on against fixed results: the signing and writing of
 * requests, the hashes, the stores, the cache, the records read from JSON and the way of a push
 * message to its listeners. The fixture puts a settings file with known keys into a temporary
 * folder before the settings are read, so that signatures and encrypted files can be compared with
 * constants. Stores are opened anew on the same folder to stand for a restart, which separates
 * what lives in memory from what lies in files. A captured log shows failures that are reported
 * without an exception.
 */
#include "connector/ClientPushHandler.h"
#include "connector/Commerce.h"
#include "connector/PushServiceReceiver.h"
#include "connector/Settings.h"
#include "platform/crypto/Encoding.h"
#include "platform/log/Log.h"
#include "tests/connector/ConnectorClient.h"

#include <gtest/gtest.h>

namespace {

// Uses keys of its own instead of those for development, so that results can be compared with known values.
class OstrelTest : public testing::Test {
protected:
    static std::filesystem::path UseKnownSettings()
    {
        // The process number keeps test processes that run at the same time from deleting each
        // other's files.
        const auto folder = std::filesystem::temp_directory_path() / ("tarnwick-settings-" + std::to_string(getpid()));
        std::filesystem::create_directories(folder / "settings");
        // The stream is a temporary, so the file is written and closed at the end of this
        // statement, before the settings are looked for.
        std::ofstream(folder / "settings" / "backend.json")
            << R"({"applicationKey":"abcdefghijkl","signingPrefix":"abcdef","passwordSalt":"saltsalt",)"
            << R"("sharedKey":"000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f",)"
            << R"("fileIv":"000102030405060708090a0b0c0d0e0f"})";
        Resources::SetFolder(folder);
        return folder;
    }
    ~OstrelTest() override
    {
        Resources::SetFolder({});
        std::filesystem::remove_all(m_resources);
    }

    // Must stay the first member: members are initialised in the order of their declaration, and
    // `m_key` below already reads the settings that this one puts in place.
    const std::filesystem::path m_resources = UseKnownSettings();
    World m_world;
    const std::string m_key = Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey);
};

struct Document {
    int a = 0;
    FIELDS(Document, a)
};

struct CachedChat : CachedResponse {
    int64_t id = 0;
    std::string text;
    // The cache makes this a part of its key, as in `cache_CachedChat_4711`.
    std::string CacheIdentifier() const override { return std::to_string(id); }
    VIRTUAL_FIELDS(CachedChat, CachedResponse, id, text)
};

} // namespace

TEST_F(OstrelTest, SignsAndHashesAsTheBackendExpects)
{
    Time::SetUtcNow(1'500'000'000'000);
    const std::tuple<const char*, OptionalText, const char*> cases[] = {
        {"user/login", std::nullopt, "d2f288c96117da23f4f7d260763a08970ed103bd"},
        {"game/common/settings", "S1", "23352da372d7081250a5629e4f632d0175debee4"},
    };
    for (const auto& [uri, session, ticket] : cases) {
        RequestPing request;
        request.version = "1.4.0";
        request.session = session;
        RawRequest raw = Ostrel::SerializeRequest(request);
        // Set before the signing, so that each case is signed under its own URI and not under that
        // of `RequestPing`.
        raw.URI = uri;
        Ostrel::SignRequest(raw);
        EXPECT_EQ(raw.GetText("ticket"), ticket);
        EXPECT_EQ(raw.GetText("timestamp"), "1500000000000");
    }
    EXPECT_EQ(Encryption::Encode("secret"), "57824c47711e1ef81ffb2d5b4308674fd52c2eb7");
    EXPECT_EQ(Encryption::sha1("abc"), "A9993E364706816ABA3E25717850C26C9CD0D89D");
    EXPECT_EQ(Encryption::StringToByteArray("0Aff7"), "\x0a\xff") << "the odd last digit wasn't ignored";
    EXPECT_THROW(Encryption::StringToByteArray("0x"), std::runtime_error);
}

TEST_F(OstrelTest, RequestsCarryTheCommonMembersInOrder)
{
    Ostrel::AddGlobalTrackVar({"own", "global"}); // must not replace the request's own variable
    Ostrel::AddGlobalTrackVar({"build", "7"});
    RequestPurchase request("tile");
    // The second value of `own` replaces the first, and the global one is passed over, so 2.5 is
    // sent. `true` becomes the text True.
    request.TrackVar("own", 1).TrackVar("own", 2.5).TrackVar("paid", true);
    RawRequest raw = Ostrel::SerializeRequest(request);
    // The common members come first and `product` last, and texts that aren't set are written as
    // null rather than left out.
    const char* const body =
        R"({"userId":0,"applicationId":0,"applicationKey":null,"timestamp":null,"localTimestamp":null,"version":null,)"
        R"("session":null,"ticket":null,"platform":null,"locale":null,"premium":false,"deviceModel":null,)"
        R"("osVersion":null,"applicationActivityStatus":null,"tracks":[{"key":"own","value":"2.5"},)"
        R"({"key":"paid","value":"True"},{"key":"build","value":"7"}],"product":"tile"})";
    EXPECT_EQ(raw.GetJson(), body);

    // Far too large for 32 bits, so a narrowing on the way through the JSON would show.
    raw.SetUserId(1LL << 60);
    raw.Retries = 2;
    const auto restored = ReadJson<RawRequest>(WriteJson(raw));
    ASSERT_TRUE(restored);
    EXPECT_EQ(restored->GetUserId(), 1LL << 60);
    EXPECT_EQ(restored->GetJson(), raw.GetJson());
    EXPECT_TRUE(WriteJson(*restored).starts_with(R"({"URI":"commerce/buy","Persisted":true,"Description":"Buys.",)"));
    EXPECT_EQ(restored->Retries, 2);

    TrackVars variables = TrackVars::Create();
    variables.Add("a", 1);
    // Unlike `TrackVar` on a request, `Add` refuses a name that is there already.
    EXPECT_THROW(variables.Add("a", 2), std::invalid_argument);
}

TEST_F(OstrelTest, StoreKeepsObjectsInMemoryAndInFiles)
{
    const std::string path = (m_world.DataFolder() / "store").string();
    FilePersistence store(path + "/", m_key);
    const auto document = std::make_shared<Document>();
    document->a = 1;
    EXPECT_TRUE(store.Put("doc", document));
    document->a = 2; // reaches the file only with the next `Put`
    // This compares pointers: the store hands out the very object it was given, so a change made
    // through one pointer is seen through the other.
    EXPECT_EQ(store.Get<Document>("doc"), document);
    EXPECT_EQ(ToHex(*DataFolder(path).Read("doc")), "2820f89f7df4664ae3f5764aecaaf12f"); // {"a":1}, encrypted
    EXPECT_THROW(store.Get<SessionUser>("doc"), std::logic_error);
    EXPECT_FALSE(store.Put("../doc", document)) << "a key leads out of the folder";
    EXPECT_THROW(store.PutWithException("../doc", document), std::runtime_error);

    FilePersistence next(path, m_key); // as after a restart
    EXPECT_TRUE(next.Contains("doc"));
    // It is 1 and not 2, since this store has only the file to read from.
    EXPECT_EQ(next.Get<Document>("doc")->a, 1);
    EXPECT_EQ(next.Keys(), std::vector<std::string>{"doc"});
    next.Put<Document>("null", nullptr);
    EXPECT_EQ(next.Get("null", document), nullptr) << "the fallback has replaced a null that was stored";

    Log::Capture log;
    // Written past the store and its encryption, so `Get` can't read it and has to return the
    // fallback.
    DataFolder(path).Write("broken", "no cipher text");
    EXPECT_EQ(next.Get("broken", document), document);
    EXPECT_TRUE(log.Contains("can't read what is stored as broken"));
    // `next` has read the object into memory by now, so it takes a new store to show this case.
    FilePersistence last(path, m_key); // as after another restart
    EXPECT_FALSE(last.Remove("doc"));  // returns false, since the object was only in a file
    EXPECT_FALSE(last.Contains("doc"));
}

TEST_F(OstrelTest, CacheReturnsItsCopyIfTheBackendCallsItCurrent)
{
    const auto store = std::make_shared<MemoryPersistence>();
    OstrelCache cache(store);
    const auto reply = [](OptionalText status, const char* text) {
        auto chat = std::make_shared<CachedChat>();
        chat->status = std::move(status);
        // All replies have the same id, so they compete for one entry of the cache.
        chat->id = 4711;
        chat->text = text;
        return chat;
    };
    EXPECT_EQ(cache.DoCache(reply("CACHE_OK", "")), nullptr) << "there is no copy yet";
    const auto first = reply("", "first");
    EXPECT_EQ(cache.DoCache(first), first);
    EXPECT_EQ(store->Keys(), std::vector<std::string>{"cache_CachedChat_4711"});
    // Only successful replies are cached, but all are returned.
    EXPECT_EQ(cache.DoCache(reply("BUSY", "x"))->text, "x");
    EXPECT_EQ(cache.DoCache(reply(std::nullopt, "y"))->text, "y");
    // Still the first reply: neither BUSY nor the missing status has overwritten it.
    EXPECT_EQ(cache.DoCache(reply("CACHE_OK", "")), first);
    cache.Clear();
    EXPECT_EQ(cache.GetCacheEntry<CachedChat>("4711"), nullptr);
}

TEST_F(OstrelTest, ReadsAndWritesRecords)
{
    User user;
    EXPECT_EQ(user.GetTag(), "#0000");
    user.userNameDigitTag = "0042";
    // Both kinds of line break, the pair and the single one, are left out of the stripped name,
    // which gives abc.
    user.username = "a\r\nb\nc";
    EXPECT_EQ(user.GetTag(), "#0042");
    EXPECT_NE(WriteJson(user).find(R"("usernameStripped":"abc")"), std::string::npos);
    EXPECT_EQ(ReadJson<SessionUser>(R"({"inventory":{"name":"x","count":2}})")->inventory->size(), 1u)
        << "a list of one, which the backend sends without brackets, wasn't read";
    EXPECT_FALSE(ReadJson<SessionUser>(R"({"inventory":null})")->inventory);
    const auto details = Ostrel::DeserializeResponse<CommerceDetails>(R"({"products":[null,{"name":"x"},null]})");
    ASSERT_EQ(details->products.size(), 1u) << "the nulls in a list weren't left out";
    EXPECT_EQ(details->products[0]->name, "x");

    const auto settings =
        ReadJson<Settings>(R"({"properties":[{"key":"a","value":" TRUE "},{"key":"a","value":"x"}]})");
    // Spaces around the value and its case don't matter. Of two properties with the same key the
    // first is found: the second, x, would throw, as it does below.
    EXPECT_TRUE(settings->GetProperty("a")->ToBool());
    EXPECT_EQ(settings->GetProperty("b"), nullptr);
    EXPECT_THROW(settings->properties->back().ToBool(), std::invalid_argument);
}

TEST_F(OstrelTest, PushMessagesReachTheListenersOfTheirClass)
{
    Log::Capture log;
    ClientPushHandler handler;
    PushServiceReceiver receiver(handler);
    std::vector<std::string> heard;
    // Registered before the second listener, and it stays registered to the end, so it throws at
    // each message that gets through.
    handler.RegisterListener<NotifyObservableMessage>([](const NotifyObservableMessage&) {
        throw std::runtime_error("must not keep the second listener from being called");
    });
    const auto second = handler.RegisterListener<NotifyObservableMessage>(
        [&](const NotifyObservableMessage& message) { heard.push_back(message.ObservablePathAsString); });

    std::map<std::string, std::string> push = {
        {"ostrel.type", "ostrel.client.push"},
        {"ostrel.client.push.type", "NOTIFY_OBSERVABLE"},
        {"ostrel.client.push.payload", R"({"type":"NOTIFY_OBSERVABLE","observablePath":"rtp/challenges"})"}};
    receiver.OnPushServiceMessage(push);
    EXPECT_EQ(heard, std::vector<std::string>{"rtp/challenges"});
    // The count of 2 includes the listener that threw.
    EXPECT_TRUE(log.Contains("sent message=ClientPushMessage{Type=NOTIFY_OBSERVABLE} to 2 listeners"));

    handler.DeregisterListener(second);
    receiver.OnPushServiceMessage(push);
    push["ostrel.type"] = "other";
    receiver.OnPushServiceMessage(push);
    EXPECT_EQ(heard.size(), 1u) << "a listener was called after its end, or for another service's message";
    push["ostrel.type"] = "ostrel.client.push";
    // The name of a type must match in case. An unknown one is only logged, while the broken
    // payload further down throws to the caller.
    push["ostrel.client.push.type"] = "notify_observable";
    receiver.OnPushServiceMessage(push);
    EXPECT_TRUE(log.Contains("processmessage failed, type=notify_observable could not be parsed."));
    push["ostrel.client.push.type"] = "NOTIFY_OBSERVABLE";
    push["ostrel.client.push.payload"] = "{";
    EXPECT_THROW(receiver.OnPushServiceMessage(push), JsonError);
}
