/*
 * Serves many TCP clients on one thread with epoll: `Serve` waits for events, accepts and reads,
 * and passes the results to the handler, which may call `Send` or `Close` from within its
 * callbacks. Events carry a connection's id instead of its handle. As ids aren't reused, an event
 * for a connection that was closed earlier in the same round finds nothing and is ignored.
 * Connections that fail during a send are collected in `m_toClose` and closed at the end of
 * `Serve`. There are no locks, so calls that touch connections belong on the serving thread.
 */
#include "platform/net/SocketServer.h"

#include "platform/log/Debug.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <string>
#include <system_error>
#include <utility>

namespace {

// Ids of handles that aren't connections.
constexpr SocketServer::Id Listener = 0;
constexpr SocketServer::Id WakeEvent = 1;
constexpr size_t MostUnsent = 4 << 20; // bytes; a client that leaves more unread is disconnected
constexpr int MostAcceptedAtOnce = 50; // so that connected clients don't have to wait for a crowd of new ones
constexpr std::chrono::milliseconds AcceptPause{200}; // see `PauseAccepting`

[[noreturn]] void Fail(const std::string& what) { throw std::system_error(errno, std::generic_category(), what); }

} // namespace

int SocketServer::Listen(const std::string& address, int& port)
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int reuse = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof(reuse));
    sockaddr_in local{};
    local.sin_family = AF_INET;
    local.sin_port = htons(static_cast<uint16_t>(port));
    const bool isAddress = inet_pton(AF_INET, address.c_str(), &local.sin_addr) == 1;
    // inet_pton returns 0 for malformed text without setting `errno`, which `Fail` reads.
    if (!isAddress) errno = EINVAL;
    socklen_t size = sizeof(local);
    auto* name = reinterpret_cast<sockaddr*>(&local);
    if (!isAddress || listener < 0 || bind(listener, name, size) != 0 || listen(listener, SOMAXCONN) != 0 ||
        getsockname(listener, name, &size) != 0) {
        // `close` may overwrite `errno`, and fails itself if there is no socket, so the first
        // error is put back for the message.
        const int error = errno;
        close(listener);
        errno = error;
        Fail("could not listen on " + address + ":" + std::to_string(port));
    }
    port = ntohs(local.sin_port);
    return listener;
}

// `m_port` must stay declared before `m_listener`: `Listen` reads it and writes the real port into
// it, so it has to be initialized first.
SocketServer::SocketServer(const std::string& address, int port) : m_port(port), m_listener(Listen(address, m_port))
{
    m_wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    m_events = epoll_create1(EPOLL_CLOEXEC);
    Watch(m_listener, EPOLLIN, Listener);
    Watch(m_wake, EPOLLIN, WakeEvent);
}

SocketServer::~SocketServer()
{
    for (const auto& [id, connection] : m_connections)
        close(connection.socket);
    close(m_events);
    close(m_wake);
    close(m_listener);
}

void SocketServer::Serve(Handler& handler, std::chrono::milliseconds wait)
{
    if (m_acceptPauseEnd && std::chrono::steady_clock::now() >= *m_acceptPauseEnd) {
        m_acceptPauseEnd.reset();
        ChangeWatch(m_listener, EPOLLIN, Listener);
    }
    std::array<epoll_event, 256> events;
    const int count =
        epoll_wait(m_events, events.data(), static_cast<int>(events.size()), static_cast<int>(wait.count()));
    // If a signal interrupts the wait, `count` is -1 and the loop is skipped.
    for (int i = 0; i < count; ++i) {
        const Id id = events[i].data.u64;
        if (id == Listener) {
            Accept(handler);
        } else if (id == WakeEvent) {
            uint64_t wakes;
            (void)!read(m_wake, &wakes, sizeof(wakes)); // resets the event; the result doesn't matter
        } else {
            if (events[i].events & EPOLLOUT) Flush(id);
            if (events[i].events & ~EPOLLOUT) Receive(id, handler); // notices errors, too
        }
    }
    // The list is taken out first, as `OnClosed` may call `Send`, which may add to `m_toClose`.
    // Such additions are left for the next `Serve`.
    for (const Id id : std::exchange(m_toClose, {}))
        CloseAndReport(id, handler);
}

// The event is a counter: several calls can end one wait together, and a call made while nobody
// waits lets the next `Serve` return at once.
void SocketServer::Wake()
{
    const uint64_t one = 1;
    (void)!write(m_wake, &one, sizeof(one));
}

void SocketServer::Send(Id id, std::span<const uint8_t> bytes)
{
    const auto found = m_connections.find(id);
    if (found == m_connections.end()) return;
    std::vector<uint8_t>& unsent = found->second.unsent;
    unsent.insert(unsent.end(), bytes.begin(), bytes.end());
    // If the connection is blocked, `Serve` flushes it once the socket is writable. The reference
    // `unsent` stays valid, as `Flush` only lists a failed connection and doesn't erase it.
    if (!found->second.isBlocked) Flush(id);
    if (unsent.size() > MostUnsent) m_toClose.push_back(id);
}

void SocketServer::Close(Id id)
{
    const auto found = m_connections.find(id);
    if (found == m_connections.end()) return;
    close(found->second.socket);
    m_connections.erase(found);
}

void SocketServer::Accept(Handler& handler)
{
    for (int i = 0; i < MostAcceptedAtOnce; ++i) {
        const int socket = accept4(m_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket < 0) {
            // Other errors just end the round, such as EAGAIN when no client is left. Clients
            // beyond the 50 aren't lost: epoll reports the listener again while some are waiting.
            if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM) PauseAccepting();
            return;
        }
        const int noDelay = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &noDelay, sizeof(noDelay));
        const Id id = ++m_lastId;
        m_connections.emplace(id, Connection{socket, {}});
        Watch(socket, EPOLLIN, id);
        handler.OnOpened(id);
    }
}

// Called when there are no file handles or no memory left. Without a pause, the clients that can't be accepted would
// wake the server again and again.
void SocketServer::PauseAccepting()
{
    const auto now = std::chrono::steady_clock::now();
    if (now >= m_nextFullWarning) {
        Debug::LogError(std::string("further clients can't connect: ") + std::strerror(errno));
        m_nextFullWarning = now + std::chrono::minutes(1);
    }
    constexpr uint32_t NoEvents = 0;
    ChangeWatch(m_listener, NoEvents, Listener);
    // `Serve` checks this only when it begins, so a pause that starts at 10.0 s ends with the
    // first call from 10.2 s on.
    m_acceptPauseEnd = now + AcceptPause;
}

void SocketServer::Receive(Id id, Handler& handler)
{
    std::array<uint8_t, 16384> buffer;
    const auto found = m_connections.find(id);
    if (found == m_connections.end()) return;
    // Reads once per event, so that a busy client doesn't hold up the others. If 40000 bytes are
    // waiting, 16384 are read now, and epoll reports the socket again for the rest.
    const ssize_t received = recv(found->second.socket, buffer.data(), buffer.size(), 0);
    if (received > 0)
        handler.OnReceived(id, std::span(buffer).first(static_cast<size_t>(received)));
    else if (received == 0 || (errno != EAGAIN && errno != EINTR))
        CloseAndReport(id, handler);
}

void SocketServer::Flush(Id id)
{
    const auto found = m_connections.find(id);
    if (found == m_connections.end()) return;
    Connection& connection = found->second;
    const ssize_t sent = send(connection.socket, connection.unsent.data(), connection.unsent.size(), MSG_NOSIGNAL);
    if (sent >= 0)
        connection.unsent.erase(connection.unsent.begin(), connection.unsent.begin() + sent);
    else if (errno != EAGAIN && errno != EINTR)
        return m_toClose.push_back(id);
    // Bytes are left after a partial send or EAGAIN. EPOLLOUT is watched only then: a socket with
    // room to send is always writable, and would end the waits of `Serve` at once.
    const bool isBlocked = !connection.unsent.empty();
    if (isBlocked == connection.isBlocked) return;
    connection.isBlocked = isBlocked;
    ChangeWatch(connection.socket, isBlocked ? EPOLLIN | EPOLLOUT : EPOLLIN, id);
}

void SocketServer::Watch(int handle, uint32_t events, Id id)
{
    epoll_event event{.events = events, .data = {.u64 = id}};
    epoll_ctl(m_events, EPOLL_CTL_ADD, handle, &event);
}

void SocketServer::ChangeWatch(int handle, uint32_t events, Id id)
{
    epoll_event event{.events = events, .data = {.u64 = id}};
    epoll_ctl(m_events, EPOLL_CTL_MOD, handle, &event);
}

void SocketServer::CloseAndReport(Id id, Handler& handler)
{
    // An id can be in `m_toClose` twice, once because the send failed and once because too much is
    // unsent. This check keeps `OnClosed` to one call.
    if (!m_connections.contains(id)) return;
    Close(id);
    handler.OnClosed(id);
}
