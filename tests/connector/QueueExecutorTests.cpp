/*
 * Runs a request queue against a backend in the same process and checks what is sent, when, and
 * who hears of the result. A test queues requests and calls `Pump` to let frames pass, then
 * compares `wire->sent`, which lists the tries, with `purchases`, which lists what the backend has
 * carried out. Faults come from `wire->isOffline`, from `wire->tamper`, which changes an answer
 * after the backend has handled the request, and from `IsNetworkReachable`. `Restart` begins a new
 * run, which knows of earlier requests what was stored.
 */
#include "connector/ConnectorSettings.h"
#include "platform/log/Log.h"
#include "tests/connector/ConnectorClient.h"

#include <gtest/gtest.h>

namespace {

using Sent = std::vector<std::string>; // URIs, products or other texts, in their order

constexpr bool HasLimitedRetries = true; // for `QueueRequest`

// Gives null for a null pointer and also for an error of another type, so one `ASSERT_TRUE` on the
// result covers both before `Reason` is read.
std::shared_ptr<ConnectorError> AsConnectorError(const std::shared_ptr<Error>& error)
{
    return std::dynamic_pointer_cast<ConnectorError>(error);
}

} // namespace

// GoogleTest makes a new object of this class for each test, so the members of the base start
// anew. The test bodies belong to derived classes and can therefore use the protected base
// directly.
class QueueExecutorTest : public testing::Test, protected ConnectorClient {};

TEST_F(QueueExecutorTest, SendsOneRequestAtATimeInOrder)
{
    // A purchase needs a session and a ping doesn't, so the ping overtakes the purchase queued
    // before it.
    queue->QueueRequest(RequestPurchase("waits for the login"));
    queue->QueueRequest(RequestPing());
    Pump(4);
    EXPECT_EQ(wire->sent, Sent{"test/ping"});

    std::vector<std::string> heard;
    queue->ListenToRequests<RequestPurchase>([&](auto, const auto&) { heard.push_back("listener"); });
    LogIn();
    queue->QueueRequest(RequestPurchase("second"), [&](const auto& reply, const auto& error) {
        EXPECT_TRUE(reply && !error);
        heard.push_back("receiver");
        throw std::runtime_error("must not keep the listener from being called");
    });
    queue->QueueRequestFirst(RequestPurchase("first"), /*receiver=*/nullptr);
    EXPECT_EQ(queue->GetRequestsOut(), 2) << "not only \"first\" and \"second\" are still queued";
    EXPECT_EQ(purchases, Sent{"waits for the login"});
    EXPECT_TRUE(heard.empty());
    // Frame 1 delivers the answer to "waits for the login" and sends "first", frame 2 answers
    // "first" and sends "second", and frame 3 answers "second". Hence two entries of the listener
    // alone, then the receiver's with the listener's after it.
    Pump(3); // one more frame than requests: each is answered in the frame in which the next is sent
    EXPECT_EQ(purchases, (Sent{"waits for the login", "first", "second"}));
    EXPECT_EQ(heard, (Sent{"listener", "listener", "receiver", "listener"}));
}

TEST_F(QueueExecutorTest, WaitsLongerAfterEachFailure)
{
    // The pause doubles from 5 to 80 seconds. The next step would be 160 but is cut to 120, and
    // the second 120 shows that it stays there.
    const double waits[] = {5, 10, 20, 40, 80, 120, 120};
    for (const double wait : waits)
        EXPECT_EQ(queue->QueueWait(), wait); // begins a pause, and returns its seconds
    queue->QueueWaitReset();
    EXPECT_EQ(queue->QueueWait(), 5);

    Restart(); // ends the pause
    wire->isOffline = true;
    queue->QueueRequest(RequestPing());
    Pump(2);
    Pump(5, 1.0);
    EXPECT_EQ(wire->sent.size(), 1u) << "a request was sent again before the end of the pause of 5 seconds";
    wire->isOffline = false;
    Pump(2);
    EXPECT_EQ(wire->sent.size(), 2u);
    EXPECT_EQ(queue->GetRequestsOut(), 0);

    queue->IsNetworkReachable = [] { return false; };
    queue->QueueRequest(RequestPing());
    Pump(10);
    EXPECT_EQ(wire->sent.size(), 2u) << "a request was sent without a network";
    EXPECT_EQ(queue->GetRequestsOut(), 1);
}

TEST_F(QueueExecutorTest, GivesUpAfterLimitedRetries)
{
    wire->isOffline = true;
    std::shared_ptr<Error> error;
    queue->QueueRequest(
        RequestPing(), [&](const auto&, const auto& fault) { error = fault; }, HasLimitedRetries,
        /*retryLimit=*/3);
    // With the steps checked in the test before, the retries come after pauses of 5, 10 and 20
    // seconds, 35 in all.
    Pump(200, 1.0); // longer than all pauses together
    EXPECT_EQ(wire->sent.size(), 4u) << "not the first try and 3 retries";
    ASSERT_TRUE(AsConnectorError(error));
    EXPECT_EQ(AsConnectorError(error)->Reason, ConnectorErrorReason::ConnectionLost);
    EXPECT_EQ(error->Message, "max (3) retries reached for http://localhost/api/test/ping, aborting!!");
}

// Requests with limited retries, and those that are queued first, are for a player who waits.
TEST_F(QueueExecutorTest, RequestsOfAWaitingPlayerEndPausesAndFailSoon)
{
    LogIn();
    wire->isOffline = true;
    queue->QueueRequest(RequestPurchase("not urgent"));
    // The pauses of 5, 10, 20, 40 and 80 seconds are over after 155, so after 200 the queue is in
    // a pause of 120 seconds that has more than a minute left.
    Pump(200, 1.0); // until the pauses are at their longest
    wire->isOffline = false;
    std::string heard;
    // Clearing `heard` first lets an empty text mean that the latest request has neither been
    // answered nor given up.
    const auto ask = [&](int32_t retryLimit) {
        heard.clear();
        queue->QueueRequest(
            RequestPing(), [&](const auto& reply, const auto&) { heard = reply ? "answer" : "given up"; },
            HasLimitedRetries, retryLimit);
    };
    ask(/*retryLimit=*/0);
    Pump(4);
    EXPECT_EQ(heard, "answer") << "the request has waited for the end of the pause, which was two minutes";
    queue->QueueWait(); // starts another pause
    queue->QueueRequestFirst(RequestPing(), [&](const auto&, const auto&) { heard = "first in the queue"; });
    Pump(2);
    EXPECT_EQ(heard, "first in the queue");
    EXPECT_EQ(purchases, Sent{"not urgent"});

    wire->isOffline = true;
    queue->QueueRequest(RequestPurchase("not urgent either"));
    // The purchase ahead takes the failing try. The ping behind it has no retry to spend on the
    // pause that follows, so it ends at once instead of being held back.
    ask(/*retryLimit=*/0);
    Pump(3);
    EXPECT_EQ(heard, "given up") << "a request without retries wasn't given up when the one before it failed";
    queue->IsNetworkReachable = [] { return false; };
    ask(/*retryLimit=*/0);
    Pump(1);
    EXPECT_EQ(heard, "given up") << "a request without retries waits for a network";
    ask(/*retryLimit=*/3);
    Pump(30, 1.0);
    EXPECT_EQ(heard, "") << "a request that has retries left was given up without a network";
    wire->isOffline = false;
    queue->IsNetworkReachable = [] { return true; };
    Pump(4);
    EXPECT_EQ(heard, "answer") << "the request wasn't sent as soon as the network was back";
}

TEST_F(QueueExecutorTest, AForgottenSessionLosesNoRequest)
{
    LogIn();
    int forgotten = 0;
    Object listener;
    queue->SessionForgottenEvent.Add(&listener, [&] { ++forgotten; });
    // The client still holds its session while the backend no longer knows it, so the next
    // purchase is refused for its session and not for its content.
    backend->GetPlayers().GetDatabase().Run("DELETE FROM sessions"); // as if the backend had been started anew
    int answers = 0;                                                 // a reply counts 1, an error 100
    queue->QueueRequest(RequestPurchase("a"), [&](const auto& reply, const auto&) { answers += reply ? 1 : 100; });
    Pump(4);
    // The refusal raises the event but isn't passed on to the receiver: the purchase stays in the
    // queue for the next session.
    EXPECT_EQ(forgotten, 1);
    EXPECT_EQ(answers, 0);
    LogIn();
    Pump(4);
    EXPECT_EQ(purchases, Sent{"a"});
    EXPECT_EQ(answers, 1);

    // If the backend refuses the request in every session, it is given up after three retries.
    backend->Answer<RequestPurchase>(
        [](const RequestPurchase&, BackendCall&) -> Response { throw BackendError(ServerError::WRONG_USER); });
    queue->QueueRequest(RequestPurchase("b"), [&](const auto& reply, const auto&) { answers += reply ? 1 : 100; });
    // Six rounds are more than the request lasts, so a second error or another event would change
    // the counts below. 101 is the reply to "a" plus one error for "b".
    for (int login = 0; login < 6; ++login) {
        Pump(4);
        LogIn();
    }
    EXPECT_EQ(answers, 101) << "the second request wasn't refused once";
    EXPECT_EQ(forgotten, 4) << "not once for the first request and three times for the second";
}

TEST_F(QueueExecutorTest, SendsStoredRequestsOnceAfterARestart)
{
    LogIn();
    queue->QueueRequest(RequestPurchase("a"));
    queue->QueueRequest(RequestPurchase("b"));
    wire->isOffline = true;
    Pump(1); // stores both requests, then sends the first, which gets lost
    Restart();
    wire->isOffline = false;
    LogIn();
    Pump(8);
    EXPECT_EQ(purchases, (Sent{"a", "b"}));

    // The next run must find nothing to send: an answer has to remove a request from the store,
    // not just from the queue in memory.
    Restart();
    LogIn();
    Pump(8);
    EXPECT_EQ(purchases.size(), 2u) << "answered requests were sent again";
}

TEST_F(QueueExecutorTest, ARequestKeepsItsIdUntilItIsAnswered)
{
    std::vector<std::string> ids;
    backend->Answer<RequestPurchase>([&](const RequestPurchase& request, BackendCall&) {
        ids.push_back(request.GetRequestId());
        return Response();
    });
    std::string event;
    backend->Answer<RequestRegisterCustomEvent>([&](const RequestRegisterCustomEvent& request, BackendCall&) {
        event = WriteJson(request.tracks);
        return Response();
    });
    LogIn();
    wire->tamper = [](Wire::Answer& answer) { answer.failed = true; }; // carried out, but the answer is lost
    queue->QueueRequest(RequestPurchase("a"));
    // Eight seconds hold the first try and the one after the pause of 5 seconds; a third would
    // follow 10 seconds later. So `ids` gets two entries before the restart.
    Pump(8, 1.0);
    Restart();
    wire->tamper = nullptr;
    LogIn();
    queue->QueueRequest(RequestPurchase("a"));
    RequestRegisterCustomEvent won;
    won.TrackVar("score", 12);
    queue->QueueRequest(won);
    Pump(8);
    ASSERT_EQ(ids.size(), 4u) << "not two tries before the restart, one after it, and the other purchase";
    EXPECT_EQ(ids[0].size(), 32u); // 16 bytes as hex digits
    EXPECT_EQ(ids[0], ids[1]) << "the id has changed at the second try";
    EXPECT_EQ(ids[0], ids[2]) << "the id has changed after the restart";
    EXPECT_NE(ids[0], ids[3]) << "another purchase has the same id";
    EXPECT_EQ(event, R"([{"key":"score","value":"12"}])") << "an event has an id";

    // If a gateway can't reach the backend, the request is sent four times.
    wire->tamper = [](Wire::Answer& answer) { answer.status = 503; };
    std::shared_ptr<Error> error;
    queue->QueueRequest(RequestPurchase("b"), [&](const auto&, const auto& fault) { error = fault; });
    // Tries come at about 0, 5, 15 and 35 seconds: after 30 the last is still due, after 60 it has
    // failed too. The status is changed after the backend's handler has run, which is why `ids`
    // still grows from four to eight.
    Pump(30, 1.0);
    EXPECT_FALSE(error);
    Pump(30, 1.0);
    EXPECT_TRUE(error) << "the request is still tried, and holds up all others";
    ASSERT_EQ(ids.size(), 8u);
    EXPECT_EQ(ids[4], ids[7]) << "the id has changed at the last try";

    // A request that may have been carried out is never given up. At the first try, either a gateway reports status 504
    // or the answer is lost; from then on, no gateway reaches the backend.
    for (const bool isLost : {false, true}) {
        // `isFirst` lives in the lambda and changes once. `failed` must be set before
        // `std::exchange` clears it: with `isLost`, the first call sets `failed`, and later calls
        // leave it false and report 503.
        wire->tamper = [&, isFirst = true](Wire::Answer& answer) mutable {
            answer.failed = isLost && isFirst;
            answer.status = std::exchange(isFirst, false) ? 504 : 503;
        };
        bool isAnswered = false;
        queue->QueueRequest(RequestPurchase("c"),
                            [&](const auto& reply, const auto&) { isAnswered = reply != nullptr; });
        // An error would leave `isAnswered` false as well, so this check alone doesn't show that
        // the request was kept. The answer that arrives once the gateway is back does.
        Pump(500, 1.0);
        EXPECT_FALSE(isAnswered);
        wire->tamper = nullptr;
        Pump(200, 1.0); // longer than the longest pause
        EXPECT_TRUE(isAnswered) << "the request was given up";
    }
}

// During the outage, purchases get errors and HTML pages of a gateway by turns, while other requests are answered. A
// later run of the game gets the answers to the purchases.
TEST_F(QueueExecutorTest, RequestsThatNobodyWaitsForOutlastAnOutage)
{
    LogIn();
    // `std::exchange` returns the old `isPage` and stores its opposite: the first answer to a
    // purchase gets status 503, the second the HTML page, the third 503 again. The test of the
    // last URI lets answers to other requests pass unchanged.
    wire->tamper = [this, isPage = false](Wire::Answer& answer) mutable {
        if (wire->sent.back() != "commerce/buy") return;
        if (std::exchange(isPage, !isPage))
            answer.body = "<html>";
        else
            answer.status = 503;
    };
    int answers = 0;
    for (const char* name : {"a", "b"}) {
        RequestPurchase purchase(name);
        // `retryUntilAnswered` lifts the limit on retries that the outage would otherwise use up.
        // The memo is stored with the request, so a later run can tell what the purchase was for.
        purchase.memo = {.text = std::string("given for ") + name, .retryUntilAnswered = true};
        queue->QueueRequest(purchase, [&](const auto&, const auto&) { ++answers; });
    }
    // In the game, "c" could be paid with what "a" brings, so it must not be sent before "a" is answered.
    queue->QueueRequest(RequestPurchase("c"), [&](const auto&, const auto&) { ++answers; });
    bool isPingAnswered = false;
    const auto listen = [&](const auto& reply, const auto&) { isPingAnswered = reply != nullptr; };
    queue->QueueRequest(RequestPing(), listen, HasLimitedRetries, /*retryLimit=*/0);
    Pump(300, 1.0);
    EXPECT_TRUE(isPingAnswered) << "the purchases hold up other requests";
    EXPECT_EQ(answers, 0) << "a purchase was given up";

    Restart();
    Sent heard; // each memo, followed by "+" for a reply, "-" for a refusal of the backend, "?" for another error
    // The receivers belonged to the first run, so the results now reach this listener, together
    // with the request as it was stored. Without a reply, the text of `refusal` decides: "too
    // late" comes from the handler set below and marks a decision of the backend.
    queue->ListenToStoredRequests<RequestPurchase>([&](const auto& request, const auto& reply, const auto& refusal) {
        heard.push_back(request.memo.text + (reply                                                    ? "+"
                                             : refusal->Message.find("too late") != std::string::npos ? "-"
                                                                                                      : "?"));
    });
    LogIn();
    Pump(300, 1.0);
    EXPECT_EQ(heard, Sent{});
    wire->tamper = nullptr;
    backend->Answer<RequestPurchase>([](const RequestPurchase& request, BackendCall&) -> Response {
        if (request.product == "a") return {};
        throw BackendError("too late");
    });
    Pump(200, 1.0);
    EXPECT_EQ(heard, (Sent{"given for a+", "given for b-", "-"})); // "c" has no memo
    // A refusal settles a request just as a reply does, so this run must find neither "b" nor "c"
    // in the store.
    Restart();
    LogIn();
    Pump(8);
    EXPECT_EQ(heard.size(), 3u) << "an answered request was sent again";
}

TEST_F(QueueExecutorTest, ARequestIsGivenUpIfOnlyItsAnswersAreUnreadable)
{
    LogIn();
    wire->tamper = [this](Wire::Answer& answer) {
        if (wire->sent.back() == "commerce/buy" && purchases.back() == "a") answer.body = "<html>";
    };
    std::shared_ptr<Error> error;
    bool isBought = false;
    queue->QueueRequest(RequestPurchase("a"), [&](const auto&, const auto& fault) { error = fault; });
    queue->QueueRequest(RequestPurchase("b"), [&](const auto& reply, const auto&) { isBought = reply != nullptr; });
    Pump(500, 1.0);
    EXPECT_FALSE(error) << "given up, though no other request was answered either";
    // Each answer to another request costs the purchase one of its three retries, after a pause of up to 120 seconds.
    for (int other = 0; other < 4; ++other) {
        // A readable answer to a ping shows that the connection works and the fault lies with the
        // purchase. Three of them use up the retries, and the fourth finds none left.
        queue->QueueRequest(RequestPing());
        Pump(130, 1.0);
    }
    EXPECT_TRUE(error && !QueueExecutor::IsRefusal(error));
    EXPECT_TRUE(isBought);
    wire->tamper = nullptr;
    Restart();
    LogIn();
    Pump(4);
    // "b" waited behind "a" and was the last purchase of the first run, so "a" at the end means
    // that it was sent once more.
    EXPECT_EQ(purchases.back(), "a") << "the request isn't stored any more, though its result is unknown";
}

TEST_F(QueueExecutorTest, AfterALogOutRequestsAreSentOnceAndForTheirOwnPlayer)
{
    std::vector<std::string> told;
    const auto listen = [&](const char* name) {
        return [&told, name](const auto& reply, const auto&) { told.push_back(name + std::string(reply ? "+" : "-")); };
    };
    queue->QueueRequest(RequestUpdateOnlinePresence(), listen("anybody's")); // for whoever logs in next
    LogIn("phone");
    queue->QueueRequest(RequestPurchase("mine"), listen("mine"));
    queue->QueueRequest(RequestWriteUserState2("private_client_read_write_type", 1), listen("document"));
    LogOut();
    Pump(4);
    EXPECT_TRUE(purchases.empty());
    LogIn("other phone");
    Pump(6);
    EXPECT_TRUE(purchases.empty());
    // "mine-" is an error for the receiver but not the end of the purchase: it is sent when its
    // own player logs in again, as the check of `purchases` further down shows.
    EXPECT_EQ(told, (Sent{"anybody's+", "mine-", "document-"}))
        << "a request of the player who has logged out was sent for the next player";
    EXPECT_FALSE(backend->GetPlayers().ReadDocument(queue->UserId, "private_client_read_write_type"));
    LogOut();
    queue->QueueRequest(RequestPurchase("later"));
    LogIn("phone");
    Pump(8);
    // The stored "mine" goes ahead of "later", which was queued while nobody was logged in.
    EXPECT_EQ(purchases, (Sent{"mine", "later"}));
    LogOut();
    LogIn("phone");
    Pump(8);
    EXPECT_EQ(purchases.size(), 2u) << "an answered request was sent again";
}

TEST_F(QueueExecutorTest, UnreadableAnswersEndInAnErrorAndTheQueueGoesOn)
{
    // Encrypts the damaged content properly, so that the fault lies beneath the cipher. The text
    // is copied into the lambda, which outlives the argument.
    const auto encrypted = [&](const std::string& compressed) {
        return [&, compressed](Wire::Answer& answer) { answer.body = wire->Encrypt(compressed); };
    };
    // Spaces compress well, so the answer itself is short and just its unpacked size is one byte
    // over the limit.
    const std::string tooLarge = Encryption::CompressWithGzip(std::string(Encryption::MaxUncompressedSize + 1, ' '));
    // The cases go through the layers from the outside in: body, cipher, gzip, JSON, and the type
    // of the JSON value. The cut gzip keeps its header of 10 bytes and 2 bytes more. 100'000 open
    // brackets could exhaust the stack of a parser that recurses without a limit.
    const std::pair<const char*, std::function<void(Wire::Answer&)>> cases[] = {
        {"empty", [](Wire::Answer& answer) { answer.body = ""; }},
        {"cut short", [](Wire::Answer& answer) { answer.body.resize(answer.body.size() - 1); }},
        {"wrong cipher", [](Wire::Answer& answer) { answer.body = std::string(64, 'x'); }},
        {"not compressed", encrypted("{}")},
        {"cut gzip", encrypted(Encryption::CompressWithGzip("{}").substr(0, 12))},
        {"too large", encrypted(tooLarge)},
        {"no JSON", encrypted(Encryption::CompressWithGzip(R"({"session":"nobody's business)"))},
        {"nested too deeply", encrypted(Encryption::CompressWithGzip(std::string(100'000, '[')))},
        {"no object", encrypted(Encryption::CompressWithGzip("[1]"))},
        {"an error that is no object", [&](Wire::Answer& answer) { wire->ReplaceAnswer(answer, 500, "[1]"); }},
    };
    Log::Capture log;
    for (const auto& [name, tamper] : cases) {
        wire->tamper = tamper;
        std::shared_ptr<Error> error;
        bool replied = false;
        queue->QueueRequest(RequestPing(), [&](const auto& reply, const auto& fault) {
            error = fault;
            replied = reply != nullptr;
        });
        Pump();
        EXPECT_FALSE(replied) << name;
        ASSERT_TRUE(AsConnectorError(error)) << name;
        EXPECT_EQ(AsConnectorError(error)->Reason, ConnectorErrorReason::DeserializationError) << name;
    }
    EXPECT_FALSE(log.Contains("nobody's business")) << "the log shows the text of an unreadable answer";
    wire->tamper = [](Wire::Answer& answer) { answer.status = 404; };
    std::shared_ptr<Error> error;
    queue->QueueRequest(RequestPing(), [&](const auto&, const auto& fault) { error = fault; });
    Pump();
    EXPECT_EQ(error->Message, "invalid status code (404"); // the text has no closing parenthesis

    wire->tamper = nullptr;
    bool replied = false;
    queue->QueueRequest(RequestPing(), [&](const auto& reply, const auto&) { replied = reply != nullptr; });
    Pump();
    EXPECT_TRUE(replied) << "the queue has stopped";
}

TEST_F(QueueExecutorTest, AForcedUpgradeStopsTheQueue)
{
    backend->Answer<RequestPing>([](const RequestPing&, BackendCall&) -> Response {
        throw BackendError(ServerError::FORCE_UPGRADE, "too old");
    });
    int raised = 0;
    Object listener;
    queue->ForceUpgradeReceivedEvent.Add(&listener, [&] { ++raised; });
    std::shared_ptr<Error> error;
    queue->QueueRequest(RequestPing(), [&](const auto&, const auto& fault) { error = fault; });
    // This ping would be the next to go, so a single URI after eight frames shows that the queue
    // doesn't get to it.
    queue->QueueRequest(RequestPing());
    Pump(8);
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(wire->sent.size(), 1u);
    ASSERT_TRUE(error);
    EXPECT_EQ(error->Message, "Server returned an error \"force upgrade\" with description \"too old\"");
}

TEST_F(QueueExecutorTest, TheLogShowsNoSecret)
{
    Log::Capture log;
    LogIn();
    std::string all;
    for (const std::string& line : log.Lines())
        all += line + "\n";
    // Finding the login request gives the two checks after it a meaning, since an empty log would
    // show no secret either.
    EXPECT_NE(all.find("Request(http://localhost/api/user/login):{\"userId\":0"), std::string::npos) << all;
    EXPECT_EQ(all.find(*queue->Session), std::string::npos);
    EXPECT_EQ(all.find(ConnectorSettings::Current().applicationKey), std::string::npos);

    // The log shows texts without their backslashes, also JSON within JSON.
    EXPECT_EQ(Ostrel::MaskForLog(
                  R"({"a":[{"fireBaseTOKEN":"1","password2":{"x":2}}],"t":"å\"","d":"{\"session\":\"s\",\"n\":1}"})"),
              R"({"a":[{"fireBaseTOKEN":"***","password2":"***"}],"t":"å"","d":"{"session":"***","n":1}"})");
    // The key `message` is treated in two ways: the text beside a `chatThreadId` is masked, while
    // "user_not_found", in an object without one, stays readable.
    EXPECT_EQ(Ostrel::MaskForLog(R"([{"chatThreadId":1,"message":"Psst"},{"message":"user_not_found"}])"),
              R"([{"chatThreadId":1,"message":"***"},{"message":"user_not_found"}])");
}
