#include "peers/backend/BackendServer.h"

#include "peers/backend/HttpConnection.h"

#include <cerrno>
#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>

namespace {

constexpr size_t HeadLimit = 64 << 10;
constexpr size_t PostLimit = 1 << 20;

// A thread for each connection: whoever is slow holds up nobody else.
class OwnThreads : public httplib::TaskQueue {
public:
    using Answer = decltype(std::declval<TaskQueue>().enqueue({})); // older versions of the library want none
    Answer enqueue(std::function<void()> serve) override
    {
        std::unique_lock lock(m_lock);
        m_changed.wait(lock, [this] { return m_running < MostConnections; });
        ++m_running;
        std::thread([this, serve = std::move(serve)] {
            serve();
            std::unique_lock lock(m_lock);
            --m_running;
            std::notify_all_at_thread_exit(m_changed, std::move(lock));
        }).detach();
        return Answer(true);
    }
    void shutdown() override
    {
        std::unique_lock lock(m_lock);
        m_changed.wait(lock, [this] { return m_running == 0; });
    }

private:
    static constexpr int MostConnections = 400;

    std::mutex m_lock;
    std::condition_variable m_changed;
    int m_running = 0;
};

} // namespace

class BackendServer::Listener : public httplib::Server {
public:
    ~Listener() override
    {
        stop();
        m_slowClients.End();
        if (m_thread.joinable()) m_thread.join();
    }

    int Listen(const std::string& address, int port)
    {
        int socket = -1;
        set_socket_options(
            [&](int made) { // with the library's own, a second server takes half of the first one's clients
                const int reuse = 1;
                setsockopt(socket = made, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof(reuse));
            });
        const int bound = port == 0 ? bind_to_any_port(address) : bind_to_port(address, port) ? port : -1;
        if (bound < 0)
            throw std::system_error(errno, std::generic_category(),
                                    "can't listen at " + address + ":" + std::to_string(port));
        ::listen(socket, SOMAXCONN); // many clients may come at once; the library lets five wait
        m_thread = std::thread([this] { listen_after_bind(); });
        while (!is_running())
            std::this_thread::yield();
        return bound;
    }

private:
    bool process_and_close_socket(int socket) override
    {
        HttpConnection client(socket, m_slowClients);
        const auto expectBody = [&](httplib::Request&) { client.Expect(PostLimit); };
        bool isLast = false;
        for (size_t left = keep_alive_max_count_; left > 0 && !isLast; --left) {
            client.Begin(HeadLimit);
            if (!Process(client, left == 1, isLast, expectBody)) break;
        }
        close(socket);
        return true;
    }

    // Later versions of the library want to be told the addresses.
    bool Process(HttpConnection& client, auto&&... how)
    {
        if constexpr (requires { process_request(client, how...); }) {
            return process_request(client, how...);
        } else {
            std::string ip, ownIp;
            int port = 0, ownPort = 0;
            client.get_remote_ip_and_port(ip, port);
            client.get_local_ip_and_port(ownIp, ownPort);
            return process_request(client, ip, port, ownIp, ownPort, how...);
        }
    }

    SlowClients m_slowClients;
    std::thread m_thread;
};

BackendServer::BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port)
    : m_listener(std::make_unique<Listener>())
{
    httplib::Server& server = *m_listener;
    server.set_payload_max_length(PostLimit);
    server.new_task_queue = [] { return new OwnThreads; };
    server.Post("/api/(.*)", [backend](const httplib::Request& request, httplib::Response& response) {
        const Backend::Reply reply = backend->Handle(
            request.matches[1].str(), request.get_header_value("payload-session"), request.body, request.remote_addr);
        response.status = reply.status;
        response.set_content(reply.body, "application/octet-stream");
    });
    server.Get("/invite/(.*)", [backend](const httplib::Request& request, httplib::Response& response) {
        const std::lock_guard guard(backend->Lock());
        const bool isKnown =
            backend->GetReferrals().Follow(request.matches[1].str(), request.remote_addr, backend->Now());
        response.status = isKnown ? 200 : 404;
        response.set_content(isKnown ? "Welcome to Tarnwick. Start the game with\n\n    ./play --server " +
                                           backend->GetPublicAddress() + "\n"
                                     : "Nobody has sent this invitation.\n",
                             "text/plain");
    });
    server.Get("/.*", [backend](const httplib::Request& request, httplib::Response& response) {
        const HttpReply reply = backend->Get(request.path, request.get_header_value("If-None-Match"));
        response.status = reply.status;
        for (const auto& [name, value] : reply.headers)
            response.set_header(name, value);
        response.body = reply.body;
    });
    server.Post("/pictures/upload", [backend](const httplib::Request& request, httplib::Response& response) {
        response.status =
            backend->PostPicture(request.get_file_value("upload").content, request.get_file_value("file").content);
    });
    m_port = m_listener->Listen(address, port);
}

BackendServer::~BackendServer() = default;
