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

// A TCP connection over IPv4. Its calls block, and throw when they can't do their work. `Abort` may come from any
// thread: it ends, with an error, what blocks now and every later call.
class Socket {
public:
    Socket();
    ~Socket();
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;

    std::vector<HostAddress> LookUp(const std::string& host);
    // Tries the addresses in order.
    void Connect(const std::vector<HostAddress>& addresses, int port);
    void Send(std::span<const uint8_t> bytes);
    // At least one byte; 0 once the other side has closed.
    size_t Receive(std::span<uint8_t> buffer);

    void Abort();
    // Only when no call is running any more.
    void Close();

private:
    bool TryConnect(const HostAddress& address, int port, int& error);
    void WaitFor(int handle, short events) const;

    int m_socket = -1;
    int m_wake;
};
