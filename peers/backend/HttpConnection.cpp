/*
 * Passes bytes between a socket and the HTTP library within a budget of bytes and time. `Begin`
 * must come before each request, since it sets the deadline and the budget that `read` uses up.
 * Reading and writing both go through `WaitFor`, which registers with the shared `SlowClients`
 * only when the socket isn't ready at once.
 */
#include "peers/backend/HttpConnection.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>

#include <algorithm>
#include <cerrno>

namespace {

constexpr std::chrono::seconds LongestRequest{60}; // on a slow line
constexpr std::chrono::milliseconds LongestSilence{5'000};

template <class AskName>
void ReadAddress(int socket, AskName* askName, std::string& ip, int& port)
{
    // If the call fails, `ip` and `port` keep what the caller put there.
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    if (askName(socket, reinterpret_cast<sockaddr*>(&address), &size) != 0) return;
    std::array<char, INET_ADDRSTRLEN> text{};
    ip = inet_ntop(AF_INET, &address.sin_addr, text.data(), text.size());
    port = ntohs(address.sin_port);
}

} // namespace

void HttpConnection::Begin(size_t mostBytes)
{
    m_place = m_slowClients.Begin();
    m_end = std::chrono::steady_clock::now() + LongestRequest;
    Expect(mostBytes);
}

ssize_t HttpConnection::read(char* bytes, size_t size)
{
    if (m_size == 0) {
        if (m_expected == 0 || !WaitFor(POLLIN)) return -1;
        // The budget is charged here, not when the library takes the bytes. Of 5000 expected
        // bytes, the first call receives at most 4096, which leaves 904.
        const ssize_t received = recv(m_socket, m_received.data(), std::min(m_received.size(), m_expected), 0);
        if (received <= 0) return received;
        m_begin = 0;
        m_size = static_cast<size_t>(received);
        m_expected -= m_size;
    }
    const size_t count = std::min(size, m_size);
    std::copy_n(m_received.data() + m_begin, count, bytes);
    m_begin += count;
    m_size -= count;
    return static_cast<ssize_t>(count);
}

ssize_t HttpConnection::write(const char* bytes, size_t size)
{
    for (size_t sent = 0; sent < size;) {
        if (!WaitFor(POLLOUT)) return -1;
        // The flags keep a closed connection from raising SIGPIPE, and a full buffer from blocking
        // past the deadline. What wasn't sent waits for the next round.
        const ssize_t count = send(m_socket, bytes + sent, size - sent, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count < 0) return -1;
        sent += static_cast<size_t>(count);
    }
    return static_cast<ssize_t>(size);
}

bool HttpConnection::WaitFor(short event)
{
    const auto isReadyWithin = [&](std::chrono::milliseconds time) {
        pollfd awaited{m_socket, event, 0};
        int ready = 0;
        // A signal can interrupt `poll`, which says nothing about the socket.
        do
            ready = poll(&awaited, 1, static_cast<int>(time.count()));
        while (ready < 0 && errno == EINTR);
        return ready > 0;
    };
    if (isReadyWithin({})) return true; // as most are
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(m_end - std::chrono::steady_clock::now());
    // With 2 seconds left, it waits 2 and not 5. After the deadline, the value is negative and the
    // wait fails.
    const auto patience = std::min(left, LongestSilence);
    if (patience.count() <= 0 || !m_slowClients.Await(m_place, m_socket)) return false;
    const bool isReady = isReadyWithin(patience);
    // Follows each successful `Await`, also when the time ran out.
    m_slowClients.OnAwaited(m_place);
    return isReady;
}

void HttpConnection::get_remote_ip_and_port(std::string& ip, int& port) const
{
    ReadAddress(m_socket, getpeername, ip, port);
}

void HttpConnection::get_local_ip_and_port(std::string& ip, int& port) const
{
    ReadAddress(m_socket, getsockname, ip, port);
}
