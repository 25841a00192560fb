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

// Answers HTTP requests, on threads of its own. Clients that are slow, silent or send without end delay no others.
class HttpServer {
public:
    // Called on several threads at once. The request's URL is only the path; `client` is the client's IP address.
    using Answer = std::function<HttpReply(const HttpRequest& request, const std::string& client)>;

    // Port 0 stands for any free port. Throws if the port is in use.
    HttpServer(const std::string& address, int port, Answer answer);
    ~HttpServer(); // waits until the running calls of `Answer` have returned, but not until clients have the answers
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int GetPort() const { return m_port; }

private:
    struct Callbacks;
    // For a client that is sending its request or receiving its answer.
    struct Deadline {
        int socket;
        std::chrono::steady_clock::time_point end; // when the client is disconnected
    };

    // If the answer throws, logs the error and returns the status 500.
    HttpReply AnswerSafely(HttpRequest& request, MHD_Connection* connection);
    void StartDeadline(MHD_Connection* connection); // replaces the client's earlier deadline
    void EndDeadline(MHD_Connection* connection);
    void DisconnectSlowClients(const std::stop_token& end);
    void DisconnectSlowest();

    int m_port;
    const Answer m_answer;
    std::mutex m_lock;
    std::deque<Deadline> m_deadlines; // the earliest first
    std::condition_variable_any m_stopRequested;
    MHD_Daemon* m_daemon;
    std::jthread m_timeoutThread;
};
