/*
 * Offers blocking TCP calls on top of a non-blocking socket: before it sends or receives, the code
 * sleeps in `WaitFor`, which polls the socket together with a wake event, so `Abort` can end the
 * wait from another thread. The usual path is `LookUp`, whose addresses go to `Connect`, then
 * `Send` and `Receive`. A name lookup can't be polled, so it signals its end through an event of
 * its own, which goes through the same wait.
 */
#include "platform/net/Socket.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <memory>
#include <stdexcept>
#include <system_error>
#include <thread>

namespace {

// The default argument reads `errno` anew at each call, so a plain `Fail(what)` must directly
// follow the call that failed. `Connect` passes the error it has kept from its last attempt.
[[noreturn]] void Fail(const std::string& what, int error = errno)
{
    throw std::system_error(error, std::generic_category(), what);
}

void Signal(int event)
{
    const uint64_t one = 1;
    (void)!write(event, &one, sizeof(one)); // `(void)!` ignores the result without a warning
}

// A name lookup. It can't be interrupted, so it runs on a thread of its own, which goes on if the caller stops waiting.
struct Lookup {
    explicit Lookup(std::string name) : host(std::move(name)) {}
    ~Lookup() { close(done); }

    void Run(int flags)
    {
        addrinfo hints{};
        hints.ai_socktype = SOCK_STREAM;
        hints.ai_flags = flags;
        addrinfo* found = nullptr;
        error = getaddrinfo(host.c_str(), nullptr, &hints, &found);
        if (error != 0) return;
        for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
            char text[NI_MAXHOST];
            if (getnameinfo(entry->ai_addr, entry->ai_addrlen, text, sizeof(text), nullptr, 0, NI_NUMERICHOST) == 0)
                addresses.push_back({text, entry->ai_family == AF_INET});
        }
        freeaddrinfo(found);
    }

    const std::string host;
    const int done = eventfd(0, EFD_CLOEXEC); // readable once the lookup has ended
    int error = 0;
    std::vector<HostAddress> addresses;
};

} // namespace

Socket::Socket() : m_wake(eventfd(0, EFD_CLOEXEC))
{
    if (m_wake < 0) Fail("could not create an event for a socket");
}

Socket::~Socket()
{
    Close();
    close(m_wake);
}

std::vector<HostAddress> Socket::LookUp(const std::string& host)
{
    // Shared with the thread below: if `WaitFor` throws after `Abort`, this function's pointer
    // goes, but the thread still has a lookup to write to and an event to signal. The last owner
    // closes the event.
    auto lookup = std::make_shared<Lookup>(host);
    lookup->Run(AI_NUMERICHOST); // reads an IP address, which takes no time
    if (lookup->error != 0) {
        std::thread([lookup] {
            constexpr int AnyName = 0;
            lookup->Run(AnyName);
            Signal(lookup->done);
        }).detach();
        // `error` and `addresses` may be read only after this wait, as the thread signals once
        // `Run` has written them.
        WaitFor(lookup->done, POLLIN);
        uint64_t count;
        (void)!read(lookup->done, &count, sizeof(count));
    }
    if (lookup->error != 0) throw std::runtime_error("host '" + host + "' not found: " + gai_strerror(lookup->error));
    return lookup->addresses;
}

void Socket::Connect(const std::vector<HostAddress>& addresses, int port)
{
    int error = EAFNOSUPPORT; // if there is no IPv4 address
    for (const HostAddress& address : addresses)
        if (address.isIpv4 && TryConnect(address, port, error)) return;
    Fail("could not connect", error);
}

// If it returns false, `error` is the reason.
bool Socket::TryConnect(const HostAddress& address, int port, int& error)
{
    Close();
    m_socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP);
    if (m_socket < 0) Fail("could not create a socket");
    const int noDelay = 1;
    setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &noDelay, sizeof(noDelay));

    sockaddr_in target{};
    target.sin_family = AF_INET;
    target.sin_port = htons(static_cast<uint16_t>(port));
    inet_pton(AF_INET, address.text.c_str(), &target.sin_addr);
    error = 0;
    if (connect(m_socket, reinterpret_cast<const sockaddr*>(&target), sizeof(target)) != 0) error = errno;
    // The connection attempt goes on in the background. The socket becomes writable when it has
    // ended, well or badly, and SO_ERROR tells which: 0 replaces EINPROGRESS on success,
    // ECONNREFUSED if the other side refuses.
    if (error == EINPROGRESS) {
        WaitFor(m_socket, POLLOUT);
        socklen_t size = sizeof(error);
        getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    return error == 0;
}

void Socket::Send(std::span<const uint8_t> bytes)
{
    while (!bytes.empty()) {
        WaitFor(m_socket, POLLOUT);
        // May take only a part: if 4000 of 10000 bytes are sent, the loop goes on with the other
        // 6000. Without MSG_NOSIGNAL, a closed connection would raise SIGPIPE, which ends the
        // process by default.
        const ssize_t sent = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent >= 0)
            bytes = bytes.subspan(static_cast<size_t>(sent));
        else if (errno != EAGAIN && errno != EINTR)
            Fail("could not send");
    }
}

size_t Socket::Receive(std::span<uint8_t> buffer)
{
    while (true) {
        WaitFor(m_socket, POLLIN);
        const ssize_t received = recv(m_socket, buffer.data(), buffer.size(), 0);
        if (received >= 0) return static_cast<size_t>(received);
        if (errno != EAGAIN && errno != EINTR) Fail("could not receive");
    }
}

void Socket::Abort() { Signal(m_wake); }

void Socket::Close()
{
    if (m_socket < 0) return;
    shutdown(m_socket, SHUT_RDWR);
    close(m_socket);
    // Lets a second `Close`, such as the destructor's, do nothing. Otherwise it could close a
    // handle that the system has since given to something else.
    m_socket = -1;
}

// Throws after `Abort`: nobody reads the wake event, so it stays set for all later calls.
void Socket::WaitFor(int handle, short events) const
{
    pollfd handles[] = {{m_wake, POLLIN, 0}, {handle, events, 0}};
    constexpr int NoTimeout = -1;
    while (poll(handles, 2, NoTimeout) < 0)
        if (errno != EINTR) Fail("could not wait for a socket");
    // Checked first, so an abort wins even if `handle` is ready, too.
    if (handles[0].revents != 0) throw std::runtime_error("interrupted");
}
