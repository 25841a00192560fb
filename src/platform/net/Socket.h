#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

struct HostAddress {
    std::string text;
    bool isIpv4 = true;
};

// A TCP connection over IPv4. Its functions block, and throw if they fail. `Abort` may be called from any thread: the
// function that blocks, and all that are called later, then throw.
class Socket {
public:
    Socket();
    ~Socket();
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;

    std::vector<HostAddress> LookUp(const std::string& host);
    // Tries the IPv4 addresses in their order.
    void Connect(const std::vector<HostAddress>& addresses, int port);
    void Send(std::span<const uint8_t> bytes);
    // Waits for at least one byte, and returns how many have come; 0 if the other side has closed the connection.
    size_t Receive(std::span<uint8_t> buffer);

    void Abort();
    // Must not be called while another function is running.
    void Close();

private:
    bool TryConnect(const HostAddress& address, int port, int& error);
    void WaitFor(int handle, short events) const;

    int m_socket = -1;
    int m_wake; // an event that is set by `Abort`
};
