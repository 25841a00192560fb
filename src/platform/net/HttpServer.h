#pragma once

#include "platform/net/HttpClient.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <stop_token>
#include <string>
#include <thread>

struct MHD_Connection;
struct MHD_Daemon;

// Answers requests over HTTP, on threads of its own. Slow, silent and endless clients hold up nobody else.
class HttpServer {
public:
    // Called on several threads at once. The URL is the path alone; `client` is the client's address.
    using Answer = std::function<HttpReply(const HttpRequest& request, const std::string& client)>;

    // Port 0 takes a free one. Throws when the port is taken.
    HttpServer(const std::string& address, int port, Answer answer);
    ~HttpServer(); // waits for answers that are being made, and for no client
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int GetPort() const { return m_port; }

private:
    struct Callbacks;
    // A client that has to send its request or take its answer.
    struct Waiting {
        int socket;
        std::chrono::steady_clock::time_point end; // when it is disconnected
    };

    HttpReply AnswerSafely(HttpRequest& request, MHD_Connection* connection);
    void SetWaiting(MHD_Connection* connection, bool isWaiting);
    void DisconnectSlowClients(const std::stop_token& end);
    void DisconnectFirst();

    int m_port;
    const Answer m_answer;
    std::mutex m_lock;
    std::deque<Waiting> m_waiting; // in the order in which they began
    std::condition_variable_any m_ended;
    MHD_Daemon* m_daemon;
    std::jthread m_clock;
};
