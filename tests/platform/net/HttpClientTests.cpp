#include "platform/net/HttpClient.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <future>

namespace {

class HttpClientTest : public testing::Test {
protected:
    HttpClientTest()
    {
        m_server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.status = 500;
            response.set_header("X-Seen", request.get_header_value("X-Sent"));
            response.set_content(request.body, "application/octet-stream");
        });
        m_server.Post("/form", [](const httplib::Request& request, httplib::Response& response) {
            const auto file = request.get_file_value("picture");
            response.set_content(file.filename + "," + file.content_type + "," + file.content + "," +
                                     request.get_file_value("name").content,
                                 "text/plain");
        });
        m_server.Get("/picture", [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("ETag", "\"1\"");
            if (request.get_header_value("If-None-Match") == "\"1\"")
                response.status = 304;
            else
                response.set_content("pixels", "image/png");
        });
        m_server.Get("/slow", [this](const httplib::Request&, httplib::Response&) { m_release.get_future().wait(); });
        m_server.set_read_timeout(2); // the end waits for open connections; a busy machine is slow to send
        m_server.set_keep_alive_timeout(0);
        m_port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        while (!m_server.is_running())
            std::this_thread::yield();
    }
    ~HttpClientTest() override
    {
        m_release.set_value();
        m_server.stop();
        m_thread.join();
    }

    std::string Url(const std::string& path) { return "http://127.0.0.1:" + std::to_string(m_port) + path; }

    HttpReply Fetch(HttpRequest request)
    {
        std::optional<HttpReply> result;
        m_client.Send(std::move(request), [&](const HttpReply& reply) { result = reply; });
        while (!result)
            if (!m_queue->Run()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return *result;
    }

    httplib::Server m_server;
    int m_port = 0;
    std::thread m_thread;
    std::promise<void> m_release;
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

    const HttpReply picture = Fetch(HttpRequest::GetUnless(Url("/picture"), ""));
    EXPECT_EQ(picture.body, "pixels");
    EXPECT_EQ(Fetch(HttpRequest::GetUnless(Url("/picture"), std::string(picture.Header("ETag")))).status, 304);
}

TEST_F(HttpClientTest, FailsWithAReason)
{
    HttpRequest slow = HttpRequest::Get(Url("/slow"));
    slow.timeOut = std::chrono::milliseconds(50);
    HttpRequest large = HttpRequest::Post(Url("/echo"), std::string(1000, 'x'));
    large.replyLimit = 999;
    const std::pair<HttpRequest, const char*> cases[] = {
        {slow, "imed out"},
        {large, "too long"},
        {HttpRequest::Get("http://127.0.0.1:1/"), "connect"},
        {HttpRequest::Get("http://example.com/"), "only https"},
        {HttpRequest::Get("http://127.0.0.1.example.com/"), "only https"},
        {HttpRequest::Get("file:///etc/hostname"), "not an address"},
        {HttpRequest::Get("https://127.0.0.1:" + std::to_string(m_port) + "/"), ""},
    };
    for (const auto& [request, reason] : cases) {
        const HttpReply reply = Fetch(request);
        EXPECT_EQ(reply.status, 0) << request.url;
        EXPECT_FALSE(reply.error.empty()) << request.url;
        EXPECT_NE(reply.error.find(reason), std::string::npos) << reply.error;
    }
}

TEST_F(HttpClientTest, CancelledRequestsAreNeverHeardOf)
{
    bool heard = false;
    const HttpClient::Id id = m_client.Send(HttpRequest::Get(Url("/picture")), [&](const HttpReply&) { heard = true; });
    m_client.Cancel(id);
    Fetch(HttpRequest::Get(Url("/picture")));
    {
        HttpClient other(m_queue);
        other.Send(HttpRequest::Get(Url("/slow")), [&](const HttpReply&) { heard = true; });
    }
    m_queue->Run();
    EXPECT_FALSE(heard);
}
