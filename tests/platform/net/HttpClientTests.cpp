#include "platform/net/HttpServer.h"
#include "platform/net/SocketServer.h"

#include <gtest/gtest.h>
#include <linux/filter.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <latch>
#include <thread>

namespace {

constexpr int AnyPort = 0;

// What the server of these tests answers.
HttpReply Answer(const HttpRequest& request)
{
    if (request.url == "/echo") // has the status of an error: even then the client must get the body
        return {.status = 500, .body = request.body, .headers = {{"X-Seen", std::string(request.Header("X-Sent"))}}};
    if (request.url == "/form") {
        const HttpRequest::Part& picture = request.GetPart("picture");
        return {.status = 200,
                .body = picture.fileName.value_or("") + "," + picture.contentType + "," + picture.content + "," +
                        request.GetPart("name").content};
    }
    if (request.Header("If-None-Match") == "\"1\"") return {.status = 304};
    return {.status = 200, .body = "pixels", .headers = {{"ETag", "\"1\""}}};
}

class HttpClientTest : public testing::Test {
protected:
    std::string Url(const std::string& path) { return "http://127.0.0.1:" + std::to_string(m_server.GetPort()) + path; }
    std::string SilentUrl() { return "http://127.0.0.1:" + std::to_string(m_silent.Port()); }

    HttpReply Fetch(HttpRequest request)
    {
        std::optional<HttpReply> result;
        m_client.Send(std::move(request), [&](const HttpReply& reply) { result = reply; });
        RunUntil([&] { return result.has_value(); });
        return *result;
    }
    void RunUntil(const std::function<bool()>& isOver)
    {
        while (!isOver())
            if (!m_queue->Run()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    HttpServer m_server{"127.0.0.1", AnyPort,
                        [](const HttpRequest& request, const std::string&) { return Answer(request); }};
    SocketServer m_silent{"127.0.0.1", AnyPort}; // never answers, as nothing calls its `Serve`
    std::shared_ptr<Dispatcher> m_queue = std::make_shared<Dispatcher>();
    HttpClient m_client{m_queue};
};

} // namespace

TEST_F(HttpClientTest, SendsAndReceivesBytes)
{
    const std::string bytes("\0\x01\xff", 3);
    const HttpReply echo = Fetch(HttpRequest::Post(Url("/echo"), bytes, {{"X-Sent", "yes"}}));
    EXPECT_EQ(echo.error, "");
    EXPECT_EQ(echo.status, 500);
    EXPECT_EQ(echo.body, bytes);
    EXPECT_EQ(echo.Header("x-seen"), "yes");

    const HttpReply form = Fetch(HttpRequest::PostForm(
        Url("/form"), {{.name = "picture", .content = "pixels", .fileName = "me.jpg", .contentType = "image/jpeg"},
                       {.name = "name", .content = "Ada"}}));
    EXPECT_EQ(form.body, "me.jpg,image/jpeg,pixels,Ada");

    constexpr const char* NoCopyYet = "";
    const HttpReply picture = Fetch(HttpRequest::GetIfChanged(Url("/picture"), NoCopyYet));
    EXPECT_EQ(picture.body, "pixels");
    EXPECT_EQ(Fetch(HttpRequest::GetIfChanged(Url("/picture"), std::string(picture.Header("ETag")))).status, 304);
}

TEST_F(HttpClientTest, AServerReadsTheCompletePartsOfAForm)
{
    // The answer is "FILE NAME,CONTENT TYPE,CONTENT,NAME", from the parts "picture" and "name" that the server has
    // read. The picture's content only looks like a boundary: its "b" is small.
    const std::string name = "--B\r\nContent-Disposition: form-data; name=\"name\"\r\n\r\nAda\r\n";
    const std::string picture = "--B\r\nContent-Type: image/png\r\nContent-Disposition: form-data; filename=\"a\"; "
                                "name=\"picture\"\r\n\r\n\r\n--b\r\n\r\n";
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"boundary=B", name + picture + "--B--\r\n", "a,image/png,\r\n--b\r\n,Ada"},
        {"boundary=B", name + picture, ",,,Ada"}, // the last part has no end
        // The server reads the part "name" after a part without a name, an empty part and a doubled boundary.
        {"boundary=B", "--B\r\n\r\nnameless\r\n--B\r\n--B" + name + "--B--", ",,,Ada"},
        {"boundary=B", name.substr(1), ",,,"}, // doesn't begin with the boundary
        {"boundary=C", name + "--B--", ",,,"}, // has another boundary
        {"", name + "--B--", ",,,"},           // names no boundary
    };
    for (const auto& [boundary, body, parts] : cases)
        EXPECT_EQ(Fetch(HttpRequest::Post(Url("/form"), body,
                                          {{"Content-Type", std::string("multipart/form-data; ") + boundary}}))
                      .body,
                  parts)
            << boundary << "\n"
            << body;
}

TEST_F(HttpClientTest, AServerAnswersABodyThatIsTooLongWithAnError)
{
    const std::string longestAllowed(1 << 20, 'x');
    EXPECT_EQ(Fetch(HttpRequest::Post(Url("/echo"), longestAllowed)).body, longestAllowed);
    EXPECT_EQ(Fetch(HttpRequest::Post(Url("/echo"), longestAllowed + "x")).status, 413);
}

TEST_F(HttpClientTest, AServerAnswersManyClientsAtTheSameTime)
{
    constexpr int Clients = 20;
    std::latch allAsk(Clients); // no answer ends before all clients have asked
    const HttpServer server("127.0.0.1", AnyPort, [&](const auto&, const auto&) {
        allAsk.arrive_and_wait();
        return HttpReply{.status = 200};
    });
    int answers = 0;
    for (int i = 0; i < Clients; ++i)
        m_client.Send(HttpRequest::Get("http://127.0.0.1:" + std::to_string(server.GetPort())), [&](const auto& reply) {
            EXPECT_EQ(reply.status, 200) << reply.error;
            ++answers;
        });
    RunUntil([&] { return answers == Clients; });
}

TEST_F(HttpClientTest, ErrorsGiveTheReason)
{
    HttpRequest slow = HttpRequest::Get(SilentUrl());
    slow.timeOut = std::chrono::milliseconds(50);
    HttpRequest large = HttpRequest::Post(Url("/echo"), std::string(1000, 'x'));
    large.replyLimit = 999;
    const std::pair<HttpRequest, const char*> cases[] = {
        {slow, "imed out"}, // curl writes "timed out" or "Timed out"
        {large, "too long"},
        {HttpRequest::Get("http://127.0.0.1:1/"), "connect"}, // no server listens there
        {HttpRequest::Get("http://example.com/"), "only https"},
        {HttpRequest::Get("http://127.0.0.1.example.com/"), "only https"},
        {HttpRequest::Get("file:///etc/hostname"), "not an address"},
        // The server has no certificate; the reason's text depends on the version of the TLS library.
        {HttpRequest::Get("https://127.0.0.1:" + std::to_string(m_server.GetPort()) + "/"), ""},
    };
    for (const auto& [request, reason] : cases) {
        const HttpReply reply = Fetch(request);
        EXPECT_EQ(reply.status, 0) << request.url;
        EXPECT_FALSE(reply.error.empty()) << request.url;
        EXPECT_NE(reply.error.find(reason), std::string::npos) << reply.error;
    }
}

TEST_F(HttpClientTest, CancelledRequestsNeverCallBack)
{
    bool hasCalled = false;
    const auto done = [&](const HttpReply&) { hasCalled = true; };
    const HttpClient::Id id = m_client.Send(HttpRequest::Get(Url("/picture")), done);
    m_client.Cancel(id);
    Fetch(HttpRequest::Get(Url("/picture")));
    {
        HttpClient other(m_queue); // its end cancels the request
        other.Send(HttpRequest::Get(SilentUrl()), done);
    }
    m_queue->Run();
    EXPECT_FALSE(hasCalled);
}

// As after a change of networks: the server has received the request, but neither answers nor ends the connection.
TEST_F(HttpClientTest, RepeatsARequestOnANewConnectionIfTheOldOneIsDead)
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(listener, 4), 0);
    ASSERT_EQ(getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size), 0);
    std::thread server([listener] {
        const auto receive = [](int connection) {
            char request[4096];
            return read(connection, request, sizeof(request)) > 0;
        };
        const auto answer = [](int connection) {
            constexpr std::string_view Reply = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi";
            return write(connection, Reply.data(), Reply.size()) > 0;
        };
        const int first = accept(listener, nullptr, nullptr);
        EXPECT_TRUE(receive(first) && answer(first) && receive(first)); // the second request gets no answer
        // From now on the system drops all that arrives on this connection, as if the network was gone.
        sock_filter dropAll = BPF_STMT(BPF_RET | BPF_K, 0);
        const sock_fprog filter{1, &dropAll};
        EXPECT_EQ(setsockopt(first, SOL_SOCKET, SO_ATTACH_FILTER, &filter, sizeof(filter)), 0);
        const int second = accept(listener, nullptr, nullptr);
        EXPECT_TRUE(receive(second) && answer(second));
        close(second);
        close(first);
    });
    const std::string url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    for (const char* request : {"answered", "lost"}) {
        const HttpReply reply = Fetch(HttpRequest::Get(url));
        EXPECT_EQ(reply.body, "hi") << request << ": " << reply.error;
    }
    shutdown(listener, SHUT_RDWR); // ends the server's `accept` if there was no second connection
    server.join();
    close(listener);
}
