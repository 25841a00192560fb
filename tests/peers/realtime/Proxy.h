#pragma once

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstdint>
#include <list>
#include <stdexcept>
#include <thread>
#include <vector>

// Passes data between clients and a server on this machine, and can damage or interrupt their connections.
class Proxy {
public:
    explicit Proxy(int serverPort) : m_serverPort(serverPort), m_listener(socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in address = Loopback(0);
        socklen_t size = sizeof(address);
        auto* name = reinterpret_cast<sockaddr*>(&address);
        if (bind(m_listener, name, size) != 0 || listen(m_listener, 16) != 0 ||
            getsockname(m_listener, name, &size) != 0)
            throw std::runtime_error("no port for a proxy");
        m_port = ntohs(address.sin_port);
        m_thread = std::thread([this] { Run(); });
    }
    ~Proxy()
    {
        m_stopped = true;
        m_thread.join();
        close(m_listener);
    }

    int GetPort() const { return m_port; }
    // While `holds` is true, the proxy keeps all data back. None of it is lost.
    void Hold(bool holds) { m_holds = holds; }
    // Closes all connections.
    void Cut() { m_cuts = true; }
    // Changes one byte of what the server sends next.
    void Corrupt() { m_corrupts = true; }

private:
    struct Connection {
        std::array<int, 2> ends; // sockets: client, server
        bool isOver = false;
    };

    static sockaddr_in Loopback(int port)
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        return address;
    }

    void Run()
    {
        while (!m_stopped) {
            // First the listener. Then follow both ends of each connection, or none while data is held.
            std::vector<pollfd> handles{{m_listener, POLLIN, 0}};
            if (!m_holds)
                for (const Connection& connection : m_connections)
                    for (const int end : connection.ends)
                        handles.push_back({end, POLLIN, 0});
            constexpr int Timeout = 5; // milliseconds: then looks whether `Hold` or `Cut` was called
            poll(handles.data(), handles.size(), Timeout);
            size_t next = 1;
            for (Connection& connection : m_connections)
                for (size_t from = 0; from < 2 && next < handles.size(); ++from)
                    if (handles[next++].revents != 0 && !connection.isOver) Pass(connection, from);
            if (handles[0].revents != 0) Accept();
            const bool cuts = m_cuts.exchange(false);
            for (auto connection = m_connections.begin(); connection != m_connections.end();)
                connection = cuts || connection->isOver ? Close(connection) : std::next(connection);
        }
        while (!m_connections.empty())
            Close(m_connections.begin());
    }

    void Accept()
    {
        const int client = accept(m_listener, nullptr, nullptr);
        const int server = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address = Loopback(m_serverPort);
        const bool connected = connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
        m_connections.push_back({{client, server}, !connected});
    }

    // Passes on what one end has sent: 0 is the client, 1 the server.
    void Pass(Connection& connection, size_t from)
    {
        std::array<uint8_t, 65536> buffer;
        const ssize_t size = recv(connection.ends[from], buffer.data(), buffer.size(), 0);
        if (size > 0 && from == 1 && m_corrupts.exchange(false)) buffer[static_cast<size_t>(size) - 1] ^= 1;
        if (size <= 0 ||
            send(connection.ends[1 - from], buffer.data(), static_cast<size_t>(size), MSG_NOSIGNAL) != size)
            connection.isOver = true;
    }

    std::list<Connection>::iterator Close(std::list<Connection>::iterator connection)
    {
        for (const int end : connection->ends)
            close(end);
        return m_connections.erase(connection);
    }

    const int m_serverPort;
    const int m_listener;
    int m_port = 0;
    std::list<Connection> m_connections;
    std::atomic<bool> m_stopped = false, m_holds = false, m_cuts = false, m_corrupts = false;
    std::thread m_thread;
};
