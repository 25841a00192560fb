/*
 * Tests the backend mostly the way a client meets it: a request goes through `queue`, and the
 * reply or the error is compared as text. Where a state can't be reached by requests, the tests
 * write to the backend's tables directly. Logins, documents, pictures and repeated requests are
 * checked against a backend in the same process; three tests start a BackendServer to cover the
 * network as well. Each test begins with an empty backend, so players get the ids 1, 2 and so on
 * in the order of their registration, and many expectations rely on that.
 */
#include "connector/ChatRequests.h"
#include "connector/EngineRequestHttpExecutor.h"
#include "connector/ImageUploadUtils.h"
#include "connector/PrivacyRequests.h"
#include "connector/Settings.h"
#include "peers/backend/BackendServer.h"
#include "peers/backend/UserEndpoints.h"
#include "platform/drawing/Texture.h"
#include "platform/net/Socket.h"
#include "tests/connector/ConnectorClient.h"

#include <gtest/gtest.h>

#include <array>
#include <system_error>
#include <thread>

// `queue` sends its requests to `backend`, which has no players yet. The first one gets the id 1 and the name "auto1".
class BackendTest : public testing::Test, protected ConnectorClient {
protected:
    // Returns the reply as JSON text, or the backend's error.
    template <class T>
    std::string Ask(const T& request)
    {
        // Stays empty until the callback has run, which is how the loop below knows that it must
        // go on. The callback writes to this local variable, so Ask may not return earlier.
        std::string answer;
        queue->QueueRequest(request, [&](const auto& reply, const auto& error) {
            // An error of the backend carries its own message. Other errors, such as those of the
            // connection, have only the general one.
            const auto* fault = dynamic_cast<const ServerError*>(error.get());
            answer = reply ? WriteJson(reply) : fault ? fault->ServerMessage : error->Message;
        });
        while (answer.empty())
            Pump();
        return answer;
    }
    // Both return "in as" and the player's id, or the backend's error.
    std::string LogInByName(const std::string& name, OptionalText password, const std::string& device)
    {
        SessionUser user;
        user.username = name;
        user.password = std::move(password);
        return LogInFrom(device, std::move(user));
    }
    std::string LogInById(int64_t id, const std::string& device)
    {
        SessionUser user;
        user.userId = id;
        return LogInFrom(device, std::move(user));
    }

private:
    std::string LogInFrom(const std::string& device, SessionUser user)
    {
        user.deviceId = device;
        RequestLogin request;
        request.user = std::make_shared<SessionUser>(std::move(user));
        // Asks the backend to remember the device, so that a later login from it works without a
        // password.
        request.updateDevice = true;
        const std::string answer = Ask(request);
        // A reply is a JSON object and begins with a brace, while the backend's errors are plain
        // words.
        return answer.starts_with("{") ? "in as " + std::to_string(queue->UserId) : answer;
    }
};

TEST_F(BackendTest, KnowsItsPlayersByDeviceAndPassword)
{
    RequestDeviceLogin device;
    device.user = std::make_shared<SessionUser>();
    device.user->deviceId = "phone";
    // The order matters: the device is unknown here, becomes known through the registration below,
    // and is then found by the same request.
    EXPECT_EQ(Ask(device), "user_not_found");
    RequestAutoRegister registration;
    registration.user = device.user;
    EXPECT_NE(Ask(registration).find(R"("username":"auto1")"), std::string::npos);
    EXPECT_NE(Ask(device).find(R"("userId":1)"), std::string::npos);

    TarnwickUser user = *backend->GetPlayers().ReadPublic(1);
    // Sets the password directly in the stored player, in the encoded form that clients send too.
    user.password = Encryption::Encode("secret");
    backend->GetPlayers().Update(1, user);
    const std::string hash = Encryption::Encode("secret");
    EXPECT_EQ(LogInByName("nobody", hash, "tablet"), "unknown username");
    EXPECT_EQ(LogInByName("auto1", Encryption::Encode("guess"), "phone"), "wrong password");
    // Logging in by name takes a password even on the phone that is registered for this player.
    EXPECT_EQ(LogInByName("auto1", std::nullopt, "phone"), "wrong password");
    // By id, the known device takes the place of the password. This check must come before the
    // tablet's login with the password, which makes the tablet known as well.
    EXPECT_EQ(LogInById(1, "tablet"), "wrong password");
    EXPECT_EQ(LogInById(1, "phone"), "in as 1");
    EXPECT_EQ(LogInByName("auto1", hash, "tablet"), "in as 1");
    EXPECT_EQ(LogInById(1, "tablet"), "in as 1") << "a device needs the password again after a login";
}

TEST_F(BackendTest, DocumentsAreOpenOnlyToTheirOwner)
{
    LogIn();
    // Only queued here. The Ask that follows pumps the queue, which carries out the write before
    // the read.
    queue->QueueRequest(
        RequestWriteUserState2("private_client_read_write_type", TWPublicUserState{/*userExperience=*/12}));
    // The document is text inside the JSON reply, so its quotation marks are escaped there. The
    // raw string looks for them with their backslashes.
    EXPECT_NE(Ask(RequestReadUserState2("private_client_read_write_type")).find(R"({\"userExperience\":12})"),
              std::string::npos);
    EXPECT_EQ(Ask(RequestWriteUserState2("public_client_read_type", TWPublicUserState{/*userExperience=*/99})),
              "internal error")
        << "a client has changed the player's experience, which only the backend may do";
    // Replaced only now, since the requests above need the real session to show the difference.
    queue->Session = "guessed";
    EXPECT_EQ(Ask(RequestReadUserState2("private_client_read_write_type")), "wrong user")
        << "a document was read without a valid session";
}

TEST_F(BackendTest, ReadsSeveralPlayersAtOnce)
{
    // Two devices make two players, with the ids 1 and 2.
    LogIn("phone");
    LogIn("tablet");
    RequestReadUsers request;
    // "nobody" isn't a number and "9" belongs to no player. Both are left out of the reply without
    // spoiling it, and 2 stays before 1.
    request.userIds = {"2", "nobody", "9", "1"};
    const auto list = ReadJson<UserList>(Ask(request));
    ASSERT_EQ(list->user.size(), 2u);
    EXPECT_EQ(list->user[0]->username, "auto2") << "the players aren't in the order of the request";
    // The backend knows no ids of the social network.
    EXPECT_EQ(ReadJson<UserList>(Ask(RequestFacebookUsersById()))->user.size(), 0u);
}

TEST_F(BackendTest, AsksPlayersToAcceptOnlyNewTerms)
{
    LogIn();
    // Tells three cases apart: accepted, not accepted, and a backend that doesn't know. In the
    // last one the setting is missing altogether, and the client goes by what its device has
    // stored.
    const auto answer = [&] {
        const Settings settings = *ReadJson<Settings>(Ask(RequestSettings()));
        const Settings::SettingProperty* accepted = settings.GetProperty("HasAcceptedTerms");
        return accepted ? accepted->value : "as stored on the device";
    };
    EXPECT_EQ(answer(), "as stored on the device");
    // Earlier versions stored "true" for the terms with the number 1, which are the current ones. "0" stands for older
    // terms.
    for (const auto& [accepted, expected] : {std::pair{"true", "true"}, {"0", "false"}}) {
        // Writes the document itself, because a request could store only the present form.
        backend->GetPlayers().WriteDocument(queue->UserId, AcceptedTermsDocument, accepted);
        EXPECT_EQ(answer(), expected);
    }
    Ask(AcceptTermsRequest());
    EXPECT_EQ(answer(), "true");
}

TEST_F(BackendTest, KeepsOnlyPicturesThatItHasAskedFor)
{
    LogIn();
    // Gives a real JPEG file of the wanted size, as the backend looks into what it receives.
    const auto draw = [](int width, int height) {
        const std::vector<std::byte> file = Texture(width, height, {200, 100, 50, 255}).EncodeJpeg();
        return std::string(reinterpret_cast<const char*>(file.data()), file.size());
    };
    const std::string jpeg = draw(8, 6);
    ImageUploadRequests::CompleteUpload complete;
    // Begins an upload, whose reply holds the parameters that the form must send back. Completing
    // it now has to fail, as no picture has come yet.
    complete.imageUpload = *ReadJson<ImageUpload>(Ask(ImageUploadRequests::BeginUpload()));
    EXPECT_EQ(Ask(complete), "internal error") << "an upload was completed without a picture";

    const auto post = [&](const ImageUpload& upload, const std::string& picture) {
        HttpRequest form = ImageUploadUtils::CreateImageUploadWWW(upload, picture);
        // The address in the upload has no host, so one is put before it to make it complete.
        form.url = "http://localhost" + form.url;
        // Remains 0 if no reply arrives while pumping, which matches none of the expected codes.
        int status = 0;
        BackendExecutor(backend).Send(std::move(form), [&](const HttpReply& reply) { status = reply.status; });
        Pump();
        return status;
    };
    // A copy, so that the real upload keeps its valid parameters for the attempts below.
    ImageUpload guessed = complete.imageUpload;
    guessed.postParameters.at(0).value = "guessed";
    EXPECT_EQ(post(guessed, "no picture"), 403) << "a picture was read without a valid upload";
    // Refused files don't use up the upload: the same one still takes the good picture afterwards.
    EXPECT_EQ(post(complete.imageUpload, "no picture"), 400) << "a file was accepted that isn't a picture";
    EXPECT_EQ(post(complete.imageUpload, draw(8, 257)), 400)
        << "a picture was accepted that is too high for other players' devices";
    EXPECT_EQ(post(complete.imageUpload, jpeg), 204);
    const auto location = ReadJson<ImageLocation>(Ask(complete));
    EXPECT_EQ(Ask(complete), "internal error") << "one upload gave two pictures";
    // The picture comes back byte for byte as it was sent, from the address that the reply has
    // named.
    EXPECT_EQ(backend->Get(location->url, "").body, jpeg);
    const auto list = ReadJson<ImageList>(Ask(ImageUploadRequests::ListUploadedImages()));
    // Two completions were tried after the picture had arrived, but the list has only one entry.
    ASSERT_EQ(list->imageLocation.size(), 1u);
    EXPECT_EQ(list->imageLocation[0].url, location->url);
}

// The client repeats a request that has failed, since it can't know what was done.
TEST_F(BackendTest, ARequestThatFailedHalfwayIsCarriedOutOnceWhenRepeated)
{
    LogIn("phone");
    LogIn("tablet");
    for (const auto& [player, other] : {std::pair{1, 2}, {2, 1}}) // makes them friends, who can chat
        backend->GetFriendships().Invite(player, other);
    Database& database = backend->GetPlayers().GetDatabase();
    // The first attempt fails when it writes to the table. Returns the reply to the second.
    const auto askTwice = [&](auto request, const std::string& table) {
        // `request` is a copy that gets its id before the first attempt. Both attempts carry the
        // same id, and by this the backend recognises the second as a repetition.
        request.EnsureRequestId();
        // The trigger aborts each insertion into the table, so the request breaks off after it may
        // already have written to others.
        database.Run("CREATE TRIGGER fails BEFORE INSERT ON " + table + " BEGIN SELECT RAISE(ABORT, 'fails'); END");
        EXPECT_EQ(Ask(request), "internal error");
        database.Run("DROP TRIGGER fails");
        return Ask(request);
    };

    ChatRequests::RequestStartNewChatThread chat;
    chat.Message = "Good evening!";
    chat.RecipientList = {1};
    // A single message shows that the failed attempt has left none behind.
    EXPECT_EQ(ReadJson<CacheableChatThread>(askTwice(chat, "answers"))->MessagesList.size(), 1u);

    ImageUploadRequests::CompleteUpload picture;
    picture.imageUpload = *ReadJson<ImageUpload>(Ask(ImageUploadRequests::BeginUpload()));
    // Puts the picture directly into the store, since only the completion is to fail here.
    backend->GetPictures().StoreUpload(*picture.imageUpload.imageId, "picture");
    EXPECT_NE(askTwice(picture, "images"), "internal error");

    RequestAutoRegister registration;
    registration.user = std::make_shared<SessionUser>();
    registration.user->deviceId = "watch";
    // The name "auto3" shows that the failed attempt left no player behind. Otherwise the second
    // one would have made "auto4".
    EXPECT_NE(askTwice(registration, "documents").find(R"("username":"auto3")"), std::string::npos);

    RequestReadUserWithAccountToken redemption;
    redemption.token = backend->GetPlayers().MakeAccountToken(1, backend->Now()).token;
    EXPECT_NE(askTwice(redemption, "sessions").find(R"("username":"auto1")"), std::string::npos);
    // askTwice gave the id to its copy, so `redemption` itself counts as a new request here, and
    // the token is used up.
    EXPECT_EQ(Ask(redemption), "invalid account token") << "another request has used the same token";
}

TEST_F(BackendTest, AnAccountTokenWorksForOneRequest)
{
    LogIn();
    Players& players = backend->GetPlayers();
    // The times are in milliseconds and passed in by the test, so the expiry can be checked
    // without waiting.
    constexpr int64_t Now = 1'000'000, TenMinutes = 600'000;
    // Goes through everything once with the id of a request and once without, each time with a new
    // token.
    for (const std::string requestId : {"request", ""}) {
        const std::string token = players.MakeAccountToken(1, Now).token;
        EXPECT_EQ(players.RedeemAccountToken(token, requestId, Now), 1);
        const int64_t playerOfRepetition = requestId.empty() ? 0 : 1; // only a request with an id can be repeated
        // The result is the player's id, or 0 if the token isn't accepted. The same request may
        // come again, since its first reply may have been lost.
        EXPECT_EQ(players.RedeemAccountToken(token, requestId, Now), playerOfRepetition);
        EXPECT_EQ(players.RedeemAccountToken(token, "other", Now), 0) << "another request has used the same token";
        // What the table holds must not work as a token itself, so each stored value is tried like
        // one.
        for (const Database::Row& stored : players.GetDatabase().Run("SELECT token FROM account_tokens"))
            EXPECT_EQ(players.RedeemAccountToken(stored.Text(0), "other", Now), 0)
                << "somebody who can read the database can log in with the tokens that it stores";
        // One millisecond after the ten minutes, not even the request that has used the token can
        // repeat it.
        EXPECT_EQ(players.RedeemAccountToken(token, requestId, Now + TenMinutes + 1), 0) << "the token hasn't expired";
    }
}

TEST_F(BackendTest, AnswersOverHttpToo)
{
    // Port 0 lets the system choose a free one, so tests that run side by side don't collide.
    // GetPort tells which it was.
    BackendServer server(std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current()}),
                         "127.0.0.1", /*port=*/0);
    queue->ApiUrl = "http://127.0.0.1:" + std::to_string(server.GetPort()) + "/api/";
    // Replaces the executor that passes requests on within the process, so that this one really
    // goes through the network.
    queue->Executor = HttpExecutorFactory::Create();
    RequestAutoRegister request;
    request.user = std::make_shared<SessionUser>();
    request.user->deviceId = "phone";
    std::shared_ptr<SessionUser> user;
    bool ended = false;
    queue->QueueRequest(request, [&](const auto& reply, const auto&) {
        user = reply;
        ended = true;
    });
    // The reply comes from another thread in real time, which pumping alone doesn't wait for. The
    // short sleep leaves that thread the processor.
    while (!ended) {
        Pump(/*frames=*/1);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(user);
    EXPECT_EQ(user->username, "auto1");
}

TEST_F(BackendTest, PlayersOfTheSameNameGetDifferentNumbers)
{
    Players& players = backend->GetPlayers();
    // The first two names differ only in upper and lower case and count as the same, so they get
    // the numbers 1 and 2. The third has another letter and is a name of its own.
    for (const char* name : {"Zoé", "zoé", "Zoë"}) {
        LogIn(name);
        RequestUpdateUsername request;
        request.user = std::make_shared<SessionUser>();
        request.user->userNameForTag = name;
        EXPECT_NE(Ask(request).find(name), std::string::npos);
        // The same request again must not find the name taken by the very player who sends it.
        EXPECT_NE(Ask(request).find(name), std::string::npos) << "a player can't choose their own name again";
        LogOut();
    }
    EXPECT_EQ(players.FindByName("Zoé#0001"), 1);
    // Upper and lower case don't matter, and this holds for the accented letter too.
    EXPECT_EQ(players.FindByName("ZOÉ#0002"), 2);
    EXPECT_EQ(players.FindByName("zoë"), 3) << "a name that only one player has needs a number";
    // Two players have this name, so without a number the result is 0 instead of either of them.
    EXPECT_EQ(players.FindByName("zoé"), 0) << "the name alone finds one of two players";
    TarnwickUser user = *players.ReadPublic(2);
    user.password = Encryption::Encode("secret");
    players.Update(2, user);
    EXPECT_EQ(LogInByName("zOÉ#0002", user.password, "tablet"), "in as 2");
}

TEST_F(BackendTest, SlowOrEndlessRequestsHoldUpNobodyElse)
{
    BackendServer server(std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current()}),
                         "127.0.0.1", /*port=*/0);
    const auto send = [&](Socket& socket, std::string_view text) {
        socket.Send(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
    };
    // The sockets stay open until the end of the test, so the server has to deal with all of them
    // while it answers the request below.
    std::vector<Socket> slow(450); // more than the server accepts at the same time
    for (size_t i = 0; i < slow.size(); ++i) {
        slow[i].Connect(slow[i].LookUp("127.0.0.1"), server.GetPort());
        if (i % 2 == 0) send(slow[i], "POST"); // the begin of a request; the other half sends nothing
    }
    queue->ApiUrl = "http://127.0.0.1:" + std::to_string(server.GetPort()) + "/api/";
    queue->Executor = HttpExecutorFactory::Create();
    EXPECT_EQ(Ask(RequestDeviceLogin()), "user_not_found") << "the backend doesn't answer this request";
    // A closed connection shows itself either by an exception or by receiving nothing. Both mean
    // that there was no answer.
    const auto isAnswered = [&](Socket& socket) {
        try {
            send(socket, " / HTTP/1.1\r\n\r\n");
            std::array<uint8_t, 1> answer;
            return socket.Receive(answer) > 0;
        } catch (const std::exception&) {
            return false;
        }
    };
    // The first socket has sent "POST", which the text in isAnswered turns into a whole request.
    // No answer thus means that the connection is gone, not that something is still awaited.
    EXPECT_FALSE(isAnswered(slow[0])) << "the oldest slow connection wasn't closed to make room";

    const std::string line(1000, 'x');
    // Three requests that never end, each in another part: the first line, the headers, and a body
    // sent in chunks.
    for (const auto& [begin, more] :
         {std::pair<std::string, std::string>{"GET /" + line, line},
          {"GET / HTTP/1.1\r\n", "x: " + line + "\r\n"},
          // 3e8 is the line's length, 1000, in hexadecimal.
          {"POST /api/x HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", "3e8\r\n" + line + "\r\n"}}) {
        Socket endless;
        endless.Connect(endless.LookUp("127.0.0.1"), server.GetPort());
        const auto sendWithoutEnd = [&] {
            send(endless, begin);
            // Up to about 100 MB. The first sends may succeed even after the server has closed the
            // connection, as the network takes them in, so one refused line can't be expected at
            // once.
            for (int kilobytes = 0; kilobytes < 100'000; ++kilobytes) // more than the network keeps for a busy server
                send(endless, more);
        };
        EXPECT_THROW(sendWithoutEnd(), std::exception) << "not disconnected: " << begin.substr(0, 20);
    }
}

TEST_F(BackendTest, FailsToStartOnAPortThatIsInUse)
{
    const auto other = std::make_shared<Backend>(Backend::Options{.settings = ConnectorSettings::Current()});
    // Stays alive until the end of the test and so keeps its port in use while the second server
    // tries it.
    const auto server = std::make_unique<BackendServer>(other, "127.0.0.1", /*port=*/0);
    try {
        const BackendServer second(other, "127.0.0.1", server->GetPort());
        FAIL() << "two servers share a port, and each would get half of the players";
    } catch (const std::system_error& error) {
        // The failure must be the one of the port. Another system error would mean that the test
        // has proved nothing.
        EXPECT_EQ(error.code(), std::errc::address_in_use);
    }
}

TEST_F(BackendTest, AnswersTheSameRequestOnManyThreads)
{
    RequestAutoRegister request;
    request.user = std::make_shared<SessionUser>();
    request.user->deviceId = "phone";
    Ask(request); // only to get its encrypted body, which then goes to another backend
    // Has no players yet, so all threads compete to register the same device first.
    Backend shared({.settings = ConnectorSettings::Current()});
    // Taken by its position, so this line depends on the order in which the client writes its
    // headers.
    const std::string session = wire->lastHeaders[2].second; // "payload-session"
    std::vector<std::thread> threads;
    for (int client = 0; client < 4; ++client)
        threads.emplace_back([&, body = wire->lastBody] {
            // Four threads with ten rounds make 40 identical requests. Each must succeed, whether
            // it creates the player or repeats what another has done.
            for (int round = 0; round < 10; ++round)
                EXPECT_EQ(shared.Handle("user/autoRegister", session, body).status, 200);
        });
    // The threads use `shared` and `session` by reference, so they must end before the players are
    // looked up and before both are destroyed.
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(shared.GetPlayers().FindByName("auto1"), 1);
    EXPECT_EQ(shared.GetPlayers().FindByName("auto2"), 0) << "a repeated request has created a second player";
}
