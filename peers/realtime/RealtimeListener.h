#pragma once

#include "peers/realtime/Tickets.h"
#include "platform/net/SocketServer.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <thread>
#include <vector>

struct RealtimeServers;

struct ListenerOptions {
    std::string address = "127.0.0.1";
    int port = 0;                  // 0 stands for any free port
    int64_t silenceLimit = 10'000; // milliseconds until a client that sends nothing is disconnected
    // Whether matches end by their score when the listener is destroyed. Otherwise the players count as having left.
    bool finishesMatches = false;
};

// Connects clients to the real-time servers over TCP. One thread handles all of them, and also updates the servers.
class RealtimeListener : private SocketServer::Handler {
public:
    explicit RealtimeListener(RealtimeServers& servers, ListenerOptions options = {});
    ~RealtimeListener() override;

    int GetPort() const { return m_server.Port(); }

private:
    class Client;

    void Run();
    void FinishMatches();
    void OnOpened(SocketServer::Id connection) override;
    void OnReceived(SocketServer::Id connection, std::span<const uint8_t> bytes) override;
    void OnClosed(SocketServer::Id connection) override;
    void Drop(SocketServer::Id connection);
    void DropClosedAndSilent(int64_t now);

    RealtimeServers& m_servers;
    const ListenerOptions m_options;
    SocketServer m_server;
    std::map<SocketServer::Id, std::shared_ptr<Client>> m_clients;
    std::set<SocketServer::Id> m_withoutTicket; // the clients that haven't shown a valid ticket yet, oldest first
    std::atomic<bool> m_stopped = false;
    std::thread m_thread;
};
