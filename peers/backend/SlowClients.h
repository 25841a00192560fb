#pragma once

#include <sys/socket.h>

#include <cstddef>
#include <cstdint>
#include <map>
#include <mutex>

// The connections on which a server waits for its clients. There is room for so many; then whoever began first has to
// go, so that slow clients shut nobody out, however many they are.
class SlowClients {
public:
    static constexpr size_t Most = 300;

    // Their place in the line.
    int64_t Begin()
    {
        const std::lock_guard guard(m_lock);
        return ++m_begun;
    }
    // Until `OnAwaited`, which comes before the socket is closed. False once the server ends.
    bool Await(int64_t place, int socket)
    {
        const std::lock_guard guard(m_lock);
        if (m_isOver) return false;
        m_sockets[place] = socket;
        if (m_sockets.size() > Most) {
            shutdown(m_sockets.begin()->second, SHUT_RDWR);
            m_sockets.erase(m_sockets.begin());
        }
        return true;
    }
    void OnAwaited(int64_t place)
    {
        const std::lock_guard guard(m_lock);
        m_sockets.erase(place);
    }
    void End()
    {
        const std::lock_guard guard(m_lock);
        m_isOver = true;
        for (const auto& [place, socket] : m_sockets)
            shutdown(socket, SHUT_RDWR);
    }

private:
    std::mutex m_lock;
    std::map<int64_t, int> m_sockets;
    int64_t m_begun = 0;
    bool m_isOver = false;
};
