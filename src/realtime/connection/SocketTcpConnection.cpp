/*
 * Runs a connection on several threads that share the socket and the flag m_stopped. Connect
 * starts a thread that connects and does the handshake, and this one starts the reading and
 * writing threads once the ciphers exist. SendMessage only queues; the write thread encrypts and
 * sends, while the read thread decrypts and hands messages to the handler. Exceptions in these
 * threads end in Fail. OnClose sets m_stopped once and leaves the rest to a closing thread, which
 * wakes and joins the others.
 */
#include "realtime/connection/SocketTcpConnection.h"

#include "platform/log/Debug.h"
#include "platform/tasks/NamedThread.h"
#include "realtime/connection/BitUtil.h"
#include "realtime/connection/ConnectionContext.h"
#include "realtime/connection/TickUtil.h"

#include <algorithm>

namespace OstrelRTP {
namespace {

constexpr int64_t KeepAliveInterval = 1000; // milliseconds

std::atomic<int> s_connectionIdCounter = 0;
std::atomic<bool> s_ipv6Only = false;

// Three bytes of length, then the body.
std::vector<uint8_t> AddLengthBytesToMessage(std::span<const uint8_t> body)
{
    std::vector<uint8_t> frame(body.size() + 3);
    // The length doesn't count its own three bytes: a body of 5 bytes gives a frame of 8. The body
    // has to be shorter than 2^24 bytes.
    BitUtil::Write24Bit(frame, 0, static_cast<uint32_t>(body.size()));
    std::ranges::copy(body, frame.begin() + 3);
    return frame;
}

} // namespace

SocketTcpConnection::SocketTcpConnection(ConnectionParameters parameters)
    : Connection(ConnectionState::Initialized),
      m_connectionId(s_connectionIdCounter++),
      m_connectionParameters(std::move(parameters))
{
}

// Closing must happen here, since the OnClose override and the members are gone by the time the
// base's destructor runs. The connection mustn't be destroyed on one of its own threads: the
// closing thread would wait for that thread, and that thread for the closing one.
SocketTcpConnection::~SocketTcpConnection()
{
    CloseAsync();
    m_closeThread.join();
}

bool SocketTcpConnection::IsIpv6Only() { return s_ipv6Only; }

ConnectionConfiguration SocketTcpConnection::GetDefaultConnectionConfiguration() const
{
    // Gives 5 seconds for up to one time-out, 10 for two, and 15 from three on.
    return {.recevieTimeoutExpression = "Max(Min(5 * [RT], 15), 5)"}; // RT: the number of time-outs so far
}

void SocketTcpConnection::Connect()
{
    // The context must be set before this call. The time-out is cut to whole seconds, so 7.5
    // becomes 7, and is stored before the thread starts because the monitor reads it without a
    // lock.
    const float seconds = m_connectionContext->GetCurrentReceiveTimeoutTimeInSec();
    m_receiveTimeout = std::chrono::seconds(static_cast<int64_t>(seconds));
    StartThread("RtpSocketConnect", &SocketTcpConnection::ConnectAndHandshake);
}

// Can be called before the handshake is done: the messages wait in the queue until the write
// thread starts, and that checks the queue before it sleeps. What is still queued when the
// connection stops isn't sent.
void SocketTcpConnection::SendMessage(Message message)
{
    std::lock_guard lock(m_writeMutex);
    m_messagesToSend.push_back(std::move(message));
    m_writeMonitor.notify_one();
}

// `m_serverClock` refers to the stopwatch, which all threads can read. The global tick stands still within a frame.
int64_t SocketTcpConnection::GetServerTickOffsetToLocalGlobalTick() const
{
    // With a stopwatch at 5000, an offset of 200 and a global tick of 4990, the server is at 5200,
    // and the result is 210.
    return m_serverClock.GetOffset() + TickUtil::GetStopwatchTick() - TickUtil::GetCurrentGlobalTick();
}

void SocketTcpConnection::StartThread(const std::string& role, void (SocketTcpConnection::*work)())
{
    // OnClose sets m_stopped under the same mutex. A thread is therefore either in the list before
    // Close takes it, and gets joined, or isn't started at all.
    std::lock_guard lock(m_threadsMutex);
    if (m_stopped) return;
    m_threads.push_back(
        StartNamedThread(role + "Thread-" + std::to_string(m_connectionId), [this, work] { (this->*work)(); }));
}

void SocketTcpConnection::ConnectAndHandshake()
{
    try {
        // Started first, so that looking up the name, connecting and the handshake are also
        // limited by the time-out.
        StartThread("RtpSocketReadMonitor", &SocketTcpConnection::MonitorReading);
        const std::vector<HostAddress> addresses = m_socket.LookUp(m_connectionParameters.ip);
        for (const HostAddress& address : addresses)
            Debug::Log("Found address: " + address.text);
        if (std::ranges::none_of(addresses, &HostAddress::isIpv4)) s_ipv6Only = true;
        m_socket.Connect(addresses, m_connectionParameters.port);
        // Gives the handshake a full time-out of its own, whatever connecting has taken.
        ResetMonitorTimeout();
        Handshake();
        // The state changes before the read thread exists, so no message reaches the handler ahead
        // of it. Both threads use the ciphers without a lock, which works because the handshake
        // has made them by now.
        SetState(ConnectionState::Connected);
        StartThread("RtpSocketRead", &SocketTcpConnection::Read);
        StartThread("RtpSocketWrite", &SocketTcpConnection::Write);
    } catch (const std::exception& error) {
        const std::string addition = s_ipv6Only ? ", with only ipv6" : "";
        Fail("catched exception when connecting and handshaking" + addition, error);
    }
}

void SocketTcpConnection::Handshake()
{
    const int64_t sentAt = TickUtil::GetStopwatchTick();
    m_socket.Send(AddLengthBytesToMessage(m_connectionParameters.GetInitPayload()));

    const Message answer = Message::FromRaw(ReadNextPrependedBytes());
    if (answer.type != MessageType::Type1ConnectionHandshake)
        throw std::runtime_error("invalid packet type, expected " +
                                 EnumeratorName(MessageType::Type1ConnectionHandshake) + ", got " +
                                 EnumeratorName(answer.type));
    // The answer begins with the base nonce. The rest is encrypted, and is the server's time.
    const std::vector<uint8_t> key = m_connectionParameters.GetEncryptionKey();
    m_encryptCipher.emplace(/*encrypt=*/true, key, answer.content);
    m_decryptCipher.emplace(/*encrypt=*/false, key, answer.content);
    // This is the first frame that the decrypting cipher counts. The read thread must go on with
    // the same object, as a new one would start counting again and no longer match the server.
    const std::vector<uint8_t> timeData =
        m_decryptCipher->Process(std::span(answer.content).subspan(EncryptionHolder::BaseNonceSize));
    if (timeData.size() != 8)
        throw std::runtime_error("invalid time data length, expected 8, got " + std::to_string(timeData.size()));
    // If the request left at 1000, the server read 5030 and it is now 1060, the latency becomes 60
    // and the offset 5030 + 30 - 1060 = 4000.
    m_serverClock.Update(sentAt, BitUtil::ReadLong(timeData, 0), TickUtil::GetStopwatchTick());
}

// The handler runs on this thread, so nothing is received while it works, and an exception that it
// throws ends the reading like a socket error. Keep-alives are used up here, and without a handler
// other messages are dropped.
void SocketTcpConnection::Read()
{
    try {
        while (!m_stopped) {
            Message message = Message::FromRaw(m_decryptCipher->Process(ReadNextPrependedBytes()));
            if (message.type == MessageType::KeepAlive)
                HandleTimeData(message.content);
            else if (m_messageHandler)
                m_messageHandler->ReceivedMessage(std::move(message));
        }
    } catch (const std::exception& error) {
        Fail("could not read from socket, exception thrown", error);
    }
}

std::vector<uint8_t> SocketTcpConnection::ReadNextPrependedBytes()
{
    std::array<uint8_t, 3> length;
    ReadExactly(length);
    std::vector<uint8_t> body(BitUtil::Read24Bit(length, 0));
    ReadExactly(body);
    return body;
}

// One call may receive less than was asked for, so this goes on until the buffer is full. Any
// bytes count as activity: a long frame that arrives slowly doesn't time out as long as no single
// pause is too long.
void SocketTcpConnection::ReadExactly(std::span<uint8_t> buffer)
{
    while (!buffer.empty()) {
        if (m_stopped) throw std::runtime_error("connection is stopped");
        const size_t received = m_socket.Receive(buffer);
        if (received == 0) throw std::runtime_error("the server has closed the connection");
        buffer = buffer.subspan(received);
        ResetMonitorTimeout();
    }
}

void SocketTcpConnection::ResetMonitorTimeout()
{
    std::lock_guard lock(m_readMutex);
    // The flag keeps the news if the monitor isn't waiting at this moment, when the notification
    // alone would be lost.
    m_hasReceived = true;
    m_readMonitor.notify_one();
}

void SocketTcpConnection::MonitorReading()
{
    const std::string timeout = std::to_string(m_receiveTimeout.count()); // milliseconds, though one text says "sec"
    Debug::Log("monitorThread will terminate connection if " + timeout + "ms of inactivity is detected");
    std::unique_lock lock(m_readMutex);
    while (!m_stopped) {
        // True if something was received or the connection stops, and the loop condition tells
        // these apart. False only after a whole time-out with neither.
        if (m_readMonitor.wait_for(lock, m_receiveTimeout, [this] { return m_hasReceived || m_stopped; })) {
            m_hasReceived = false;
            continue;
        }
        // The read thread and Close need this mutex too, and shouldn't be held up while the
        // failure is reported.
        lock.unlock();
        m_connectionContext->AddReceiveTimeout();
        Fail("readThreadMonitor, exception thrown",
             std::runtime_error("read thread timed out at " + timeout + "sec (detected by monitor thread)"));
        return;
    }
}

// The server answers a keep-alive with the time that it contained, followed by the server's own.
void SocketTcpConnection::HandleTimeData(const std::vector<uint8_t>& content)
{
    if (content.size() != 16)
        throw std::runtime_error("invalid time data length, expected 16, got " + std::to_string(content.size()));
    m_serverClock.Update(BitUtil::ReadLong(content, 0), BitUtil::ReadLong(content, 8), TickUtil::GetStopwatchTick());
}

void SocketTcpConnection::Write()
{
    try {
        int64_t timeAtLastKeepAlive = 0;
        std::unique_lock lock(m_writeMutex);
        while (!m_stopped) {
            // Wakes up after a second even if nothing is queued. The loop below tests its
            // condition last, so that it runs once for an empty queue too and can send a
            // keep-alive.
            m_writeMonitor.wait_for(lock, std::chrono::milliseconds(KeepAliveInterval),
                                    [this] { return !m_messagesToSend.empty() || m_stopped; });
            // Each round sends the next message, if there is one, and before it a keep-alive, if one is due.
            do {
                std::optional<Message> next;
                if (!m_messagesToSend.empty()) {
                    next = std::move(m_messagesToSend.front());
                    m_messagesToSend.pop_front();
                }
                // Sending can take long, and SendMessage would block on the mutex meanwhile. The
                // message has already left the queue, and isn't put back if sending fails.
                lock.unlock();
                const int64_t tick = TickUtil::GetStopwatchTick();
                // More than a second must have passed: after a keep-alive at 5000, the next is due
                // at 6001, not at 6000.
                if (tick - KeepAliveInterval > timeAtLastKeepAlive) {
                    timeAtLastKeepAlive = tick;
                    SendEncrypted(CreateKeepAlive(tick));
                }
                if (next) SendEncrypted(*next);
                lock.lock();
            } while (!m_messagesToSend.empty() && !m_stopped);
        }
    } catch (const std::exception& error) {
        Fail("could not write to socket, exception thrown", error);
    }
}

// Eight bytes for the local time, which the server sends back, and two for the latency. A latency
// of 40000 is written as -25536, which has the same bits.
Message SocketTcpConnection::CreateKeepAlive(int64_t tick) const
{
    Message keepAlive{MessageType::KeepAlive, std::vector<uint8_t>(10)};
    BitUtil::WriteLong(keepAlive.content, 0, tick);
    BitUtil::WriteShort(keepAlive.content, 8, static_cast<int16_t>(GetLatency())); // its low 16 bits
    return keepAlive;
}

// Only for the write thread. Frames are numbered as they are encrypted, so they have to be sent in
// that same order.
void SocketTcpConnection::SendEncrypted(const Message& message)
{
    m_socket.Send(AddLengthBytesToMessage(m_encryptCipher->Process(message.GetRawMessage())));
}

void SocketTcpConnection::OnClose(ConnectionState closedState)
{
    std::lock_guard lock(m_threadsMutex);
    // The first call decides the final state, and later ones do nothing. Closing needs its own
    // thread because the caller may be one of those that Close joins, and a thread can't join
    // itself.
    if (m_stopped.exchange(true)) return;
    m_closeThread = StartNamedThread("RtpCloseThreadThread-" + std::to_string(m_connectionId),
                                     [this, closedState] { Close(closedState); });
}

void SocketTcpConnection::Close(ConnectionState closedState)
{
    SetState(closedState);
    m_socket.Abort();
    {
        std::scoped_lock lock(m_readMutex, m_writeMutex); // so that no thread is between checking m_stopped and waiting
        m_readMonitor.notify_all();
        m_writeMonitor.notify_all();
    }
    std::vector<std::thread> threads;
    {
        // Taken out under the lock but joined without it: a thread that is about to end may still
        // need the mutex in StartThread or OnClose, and would never finish.
        std::lock_guard lock(m_threadsMutex);
        threads.swap(m_threads);
    }
    for (std::thread& thread : threads)
        thread.join();
    // Only now is no other thread using the socket. m_ended comes last, so HasEnded tells that all
    // this is done.
    m_socket.Close();
    m_ended = true;
}

} // namespace OstrelRTP
