#pragma once

#include "peers/backend/SlowClients.h"

#include <httplib.h>

#include <array>
#include <chrono>

// One client's connection, as the HTTP library reads requests from it and writes answers to it. None of them is without
// end: a request may take so many bytes and so much time, in whatever portions it comes.
class HttpConnection : public httplib::Stream {
public:
    HttpConnection(int socket, SlowClients& slowClients) : m_socket(socket), m_slowClients(slowClients) {}

    // The next request begins, of which so many bytes may come.
    void Begin(size_t mostBytes);
    void Expect(size_t mostBytes) { m_expected = mostBytes; }

    // As the library's own: the count of bytes, 0 once the client has closed, or -1.
    ssize_t read(char* bytes, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    void get_remote_ip_and_port(std::string& ip, int& port) const override;
    void get_local_ip_and_port(std::string& ip, int& port) const override;
    socket_t socket() const override { return m_socket; }

private:
    bool WaitFor(short event);

    const int m_socket;
    SlowClients& m_slowClients;
    int64_t m_place = 0;
    std::chrono::steady_clock::time_point m_end; // of the time that the request has
    size_t m_expected = 0;
    std::array<char, 4096> m_received;
    size_t m_begin = 0, m_size = 0; // of what the library hasn't read yet
};
