#include "platform/log/Log.h"
#include "platform/net/Socket.h"
#include "platform/net/SocketServer.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <thread>

using namespace std::chrono_literals;

TEST(SocketServer, WaitsAndAcceptsLaterIfThereAreNoFileHandles)
{
    struct Counter : SocketServer::Handler {
        void OnOpened(SocketServer::Id) override { ++opened; }
        void OnReceived(SocketServer::Id, std::span<const uint8_t>) override {}
        void OnClosed(SocketServer::Id) override {}
        int opened = 0;
    } handler;
    constexpr int AnyPort = 0;
    SocketServer server("127.0.0.1", AnyPort);
    Socket client;
    client.Connect(client.LookUp("127.0.0.1"), server.Port());

    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    const int next = dup(0); // the lowest free handle: if it is the limit, no handle is left
    close(next);
    const rlimit none{static_cast<rlim_t>(next), limit.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    const Log::Capture log;
    server.Serve(handler, 0ms);
    const auto start = std::chrono::steady_clock::now();
    server.Serve(handler, 50ms);
    EXPECT_GE(std::chrono::steady_clock::now() - start, 45ms) // a little less than 50 ms, as clocks differ
        << "the client that can't be accepted ends the server's wait again and again";
    EXPECT_EQ(handler.opened, 0);
    std::this_thread::sleep_for(200ms); // after this time the server tries to accept the client again
    server.Serve(handler, 0ms);
    EXPECT_EQ(log.Lines(), std::vector<std::string>{"error: further clients can't connect: Too many open files"})
        << "the error wasn't logged, or was logged again at once";
    setrlimit(RLIMIT_NOFILE, &limit);

    for (int i = 0; i < 100 && handler.opened == 0; ++i)
        server.Serve(handler, 20ms);
    EXPECT_EQ(handler.opened, 1);
}
