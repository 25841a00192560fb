#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

// Accepts TCP connections, and handles all of them on the thread that calls `Serve`.
class SocketServer {
public:
    using Id = uint64_t;

    class Handler {
    public:
        virtual ~Handler() = default;
        virtual void OnOpened(Id connection) = 0;
        virtual void OnReceived(Id connection, std::span<const uint8_t> bytes) = 0;
        // The client has disconnected, or was disconnected because it has failed. Not called after
        // `SocketServer::Close`.
        virtual void OnClosed(Id connection) = 0;
    };

    // Opens a socket that accepts connections, and returns its handle. Port 0 is replaced by a free port. Throws if the
    // port is in use.
    static int Listen(const std::string& address, int& port);

    // Port 0 stands for any free port, which `Port` then returns.
    SocketServer(const std::string& address, int port);
    ~SocketServer();
    SocketServer(const SocketServer&) = delete;
    SocketServer& operator=(const SocketServer&) = delete;

    int Port() const { return m_port; }
    // Waits for clients, but not longer than `wait`, and calls the handler for all that has happened.
    void Serve(Handler& handler, std::chrono::milliseconds wait);
    // Ends the wait of `Serve`. May be called from any thread.
    void Wake();

    // Never blocks: bytes that can't be sent yet are kept. A client that leaves too many unread is disconnected.
    void Send(Id connection, std::span<const uint8_t> bytes);
    void Close(Id connection);

private:
    struct Connection {
        int socket;
        std::vector<uint8_t> unsent;
        bool isBlocked = false; // the rest of `unsent` is sent once the socket accepts more
    };

    void Accept(Handler& handler);
    void PauseAccepting();
    void Receive(Id id, Handler& handler);
    void Flush(Id id);
    void Watch(int handle, uint32_t events, Id id);
    void ChangeWatch(int handle, uint32_t events, Id id);
    void CloseAndReport(Id id, Handler& handler);

    int m_port = 0;
    int m_listener = -1;
    int m_wake = -1;   // an event that is set by `Wake`
    int m_events = -1; // the epoll handle
    // Set while no clients are accepted, for lack of file handles or memory.
    std::optional<std::chrono::steady_clock::time_point> m_acceptPauseEnd;
    // The earliest time to log again that no clients are accepted.
    std::chrono::steady_clock::time_point m_nextFullWarning;
    Id m_lastId = 1; // 0 and 1 aren't connections
    std::unordered_map<Id, Connection> m_connections;
    std::vector<Id> m_toClose; // connections that have failed while something was sent to them
};
