/*
 * Checks the handlers that call listeners when a push message names a path they observe, or when
 * an interval has run out. Push messages go through one push handler, which the observers of a
 * test share, while time passes only as the world is stepped and the handler ticked. The cached
 * variant sends a request instead, through the queue to the backend in this process, and reports a
 * reply only if it brings newer data. Reports are collected in a list, so that their order counts,
 * too.
 */
#include "connector/RequestObservableHandler.h"
#include "tests/connector/ConnectorClient.h"

#include <gtest/gtest.h>

namespace {

struct FriendNames : CachedResponse {
    std::string names;
    std::string CacheIdentifier() const override { return "names"; }
    VIRTUAL_FIELDS(FriendNames, CachedResponse, names)
};

struct RequestFriendNames : CacheableRequest<FriendNames> {
    static constexpr APIAttribute Api = {.uri = "test/friendNames"};
    REQUEST_FIELDS(RequestFriendNames, CacheableRequest<FriendNames>)
};

class ObservableTest : public testing::Test, protected ConnectorClient {
protected:
    void Push(const std::string& path)
    {
        // The path is pasted into the JSON unescaped, so it must not contain quotes or
        // backslashes.
        pushHandler.ProcessMessage("NOTIFY_OBSERVABLE", R"({"observablePath":")" + path + R"("})");
    }

    ClientPushHandler pushHandler;
    std::vector<std::string> heard;
};

} // namespace

TEST_F(ObservableTest, NotifiesOfPathsThatBeginWithItsOwn)
{
    ObservableHandler statuses(pushHandler, FriendOnlineStatusObservablePath());
    ObservableHandler oneFriend(pushHandler, FriendOnlineStatusObservablePath(123));
    ObservableHandler thread(pushHandler, ChatThreadObservablePath(4711));
    const auto hear = [&](const char* name) {
        return [this, name](const ObservablePath& path) { heard.push_back(name + path.ToString()); };
    };
    statuses.NotfiyListeners.Add(&statuses, hear("all "));
    oneFriend.NotfiyListeners.Add(&oneFriend, hear("one "));
    thread.NotfiyListeners.Add(&thread, hear("thread "));
    // "friends/onlineStatus/0123" isn't the friend 123, and "chats//4711" isn't the thread 4711.
    for (const char* path : {"friends/onlineStatus", "friends/onlineStatus/123", "friends/onlineStatus/0123",
                             "friends/friendList", "friends", "chats//4711", "chats/chatThread/4711/"})
        Push(path);
    // `friends` is only the beginning of an observed path, so it reaches nobody. A match is
    // reported with the path of the message, which keeps its slash at the end.
    EXPECT_EQ(heard, (std::vector<std::string>{"all friends/onlineStatus", "all friends/onlineStatus/123",
                                               "one friends/onlineStatus/123", "all friends/onlineStatus/0123",
                                               "thread chats/chatThread/4711/"}));
}

TEST_F(ObservableTest, NotifiesWhenTheIntervalHasPassed)
{
    constexpr float Interval = 10; // seconds
    ObservableHandler handler(pushHandler, ChallengeObservablePath(), Interval);
    int notified = 0;
    handler.NotfiyListeners.Add(&handler, [&](const ObservablePath&) { ++notified; });
    // Lets so many seconds pass. Returns how often the handler has notified since the last call of `tick`.
    const auto tick = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            world.Step(1);
            handler.Tick();
        }
        // The result includes what a push message has caused between the last call and the first
        // step of this one.
        return std::exchange(notified, 0);
    };
    EXPECT_EQ(tick(10), 0);
    EXPECT_EQ(tick(1), 1); // only after more than ten seconds
    tick(5);
    Push("rtp/challenges");
    // The push counts as 1. Had the interval gone on from the 5 seconds before, its 11th second
    // would fall into these 10, and the result would be 2.
    EXPECT_EQ(tick(10), 1) << "the push message didn't notify at once, or didn't start the interval anew";

    handler.Pause();
    EXPECT_EQ(tick(30), 0) << "the interval notifies while the handler is paused";
    Push("rtp/challenges");
    EXPECT_EQ(tick(11), 1) << "while the handler is paused, a push message doesn't notify, or the interval does";
    handler.Unpause();
    // 11 seconds have passed since the push, and this one makes 12, which is more than the
    // interval.
    EXPECT_EQ(tick(1), 1) << "the time of the pause wasn't counted";

    handler.Stop();
    Push("rtp/challenges");
    EXPECT_EQ(tick(12), 0) << "a stopped handler notifies";
    handler.Resume();
    EXPECT_EQ(tick(1), 1) << "the time of the stop wasn't counted";
    handler.Destroy();
    Push("rtp/challenges");
    EXPECT_EQ(tick(12), 0) << "a destroyed handler notifies";
}

TEST_F(ObservableTest, CachedHandlerReportsOnlyNewerData)
{
    std::string names = "Anna";
    backend->Answer<RequestFriendNames>([&](const RequestFriendNames& request, BackendCall&) {
        FriendNames reply;
        reply.names = reply.cacheKey.emplace(names); // the names themselves serve as the key of this version
        // The first request has no key yet and gets OK. As long as the names stay the same, a
        // request that carries the key of the last reply gets CACHE_OK.
        reply.status = request.cacheKey == names ? "CACHE_OK" : "OK";
        return reply;
    });
    LogIn();
    OstrelCache cache(persistence);
    using Handler = CachedRequestObservableHandler<RequestFriendNames>;
    auto handler = std::make_unique<Handler>(
        *queue, cache, pushHandler, FriendListObservablePath(),
        [](const ObservablePath&) { return RequestFriendNames(); },
        [this](const ObservablePath& path, const std::shared_ptr<FriendNames>& reply) {
            heard.push_back(path.ToString() + " " + reply->names);
        },
        [&] { return cache.GetCacheEntry<FriendNames>("names"); });
    handler->Notify();
    Pump();
    handler->Notify(); // nothing new
    Pump();
    names = "Anna, Bo";
    // This path is longer than the handler's own, and it is the one that the report must name.
    Push("friends/friendList/2");
    Pump();
    EXPECT_EQ(heard, (std::vector<std::string>{"friends/friendList Anna", "friends/friendList/2 Anna, Bo"}));
    EXPECT_EQ(handler->GetCachedEntry()->names, "Anna, Bo");

    handler->Notify();
    handler.reset(); // while its request waits for the answer
    Pump();
    EXPECT_EQ(heard.size(), 2u) << "the handler has reported an answer after its end";
}
