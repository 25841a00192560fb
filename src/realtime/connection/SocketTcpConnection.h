#pragma once

#include "platform/net/Socket.h"
#include "realtime/connection/Connection.h"
#include "realtime/connection/ConnectionParameters.h"
#include "realtime/connection/EncryptionHolder.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

namespace OstrelRTP {

// A connection over TCP. Each message is preceded by its length in 3 bytes and, after the handshake, encrypted. There
// is a thread each for connecting, reading, writing, noticing that nothing is received any more, and closing.
class SocketTcpConnection : public Connection {
public:
    explicit SocketTcpConnection(ConnectionParameters parameters);
    // Closes the connection and waits for its threads. They end at once, since closing ends whatever they wait for.
    ~SocketTcpConnection() override;

    // Whether a server's name has had only IPv6 addresses since the program started.
    static bool IsIpv6Only();

    void Connect() override;
    void SendMessage(Message message) override;
    bool HasEnded() const override { return m_ended; }
    int64_t GetServerTickOffsetToLocalGlobalTick() const override;
    ConnectionConfiguration GetDefaultConnectionConfiguration() const override;
    std::string_view GetClassName() const override { return "SocketTcpConnection"; }

protected:
    void OnClose(ConnectionState closedState) override;

private:
    void StartThread(const std::string& role, void (SocketTcpConnection::*work)());
    void ConnectAndHandshake();
    void Handshake();
    void Read();
    void MonitorReading();
    void Write();
    void Close(ConnectionState closedState);

    std::vector<uint8_t> ReadNextPrependedBytes();
    void ReadExactly(std::span<uint8_t> buffer);
    void ResetMonitorTimeout();
    void HandleTimeData(const std::vector<uint8_t>& content);
    Message CreateKeepAlive(int64_t tick) const;
    void SendEncrypted(const Message& message);

    const int m_connectionId;
    const ConnectionParameters m_connectionParameters;
    std::chrono::milliseconds m_receiveTimeout{0};
    Socket m_socket;
    std::optional<EncryptionHolder> m_encryptCipher; // made by the handshake, then used by the write thread only
    std::optional<EncryptionHolder> m_decryptCipher; // made by the handshake, then used by the read thread only

    std::atomic<bool> m_stopped = false;
    std::atomic<bool> m_ended = false;
    std::mutex m_threadsMutex; // guards `m_threads`, which gets no more threads once `m_stopped` is set
    std::vector<std::thread> m_threads;
    std::thread m_closeThread;

    std::mutex m_readMutex;
    std::condition_variable m_readMonitor;
    bool m_hasReceived = false;

    std::mutex m_writeMutex;
    std::condition_variable m_writeMonitor;
    std::deque<Message> m_messagesToSend;
};

} // namespace OstrelRTP
