#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

// Accepts TCP connections and carries all of them on the one thread that calls `Serve`.
class SocketServer {
public:
    using Id = uint64_t;

    class Handler {
    public:
        virtual ~Handler() = default;
        virtual void OnOpened(Id connection) = 0;
        virtual void OnReceived(Id connection, std::span<const uint8_t> bytes) = 0;
        // Not after `Close`.
        virtual void OnClosed(Id connection) = 0;
    };

    // Opens a socket that accepts connections. Port 0 is replaced by a free one; throws if the port is taken.
    static int Listen(const std::string& address, int& port);

    // Port 0 takes a free one.
    SocketServer(const std::string& address, int port);
    ~SocketServer();
    SocketServer(const SocketServer&) = delete;
    SocketServer& operator=(const SocketServer&) = delete;

    int Port() const { return m_port; }
    // Waits for something to happen, at most this long, and hands it to the handler.
    void Serve(Handler& handler, std::chrono::milliseconds wait);
    // Ends the wait; may come from any thread.
    void Wake();

    // Never blocks: what the network doesn't take yet is kept. A client that lets too much pile up is dropped.
    void Send(Id connection, std::span<const uint8_t> bytes);
    void Close(Id connection);

private:
    struct Connection {
        int socket;
        std::vector<uint8_t> unsent;
        bool isBlocked = false; // the network takes no more for now
    };

    void Accept(Handler& handler);
    void PauseAccepting();
    void Receive(Id id, Handler& handler);
    void Flush(Id id);
    void Watch(int handle, uint32_t events, Id id, bool known);
    void Drop(Id id, Handler& handler);

    int m_port = 0;
    int m_listener = -1;
    int m_wake = -1;
    int m_events = -1;
    std::optional<std::chrono::steady_clock::time_point> m_acceptsFrom; // set after it ran out of file handles
    std::chrono::steady_clock::time_point m_nextFullWarning;            // earliest time to log it again
    Id m_lastId = 1;
    std::unordered_map<Id, Connection> m_connections;
    std::vector<Id> m_failed;
};
