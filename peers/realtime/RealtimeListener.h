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
    int port = 0;                  // 0 takes a free one
    int64_t silenceLimit = 10'000; // milliseconds until a client that sends nothing is dropped
    bool finishesMatches = false;  // by their score, when it ends; otherwise the players count as having left
};

// Brings clients to the real-time servers over TCP, all on one thread: frames, handshake, ciphers and keep-alives.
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
    std::set<SocketServer::Id> m_withoutTicket; // those without a ticket yet
    std::atomic<bool> m_stopped = false;
    std::thread m_thread;
};
