#include "peers/backend/BackendServer.h"

#include <httplib.h>

#include <condition_variable>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace {

constexpr size_t PostLimit = 1 << 20;
constexpr int ReadTimeOut = 5; // seconds

// A thread for each connection: whoever is slow holds up nobody else.
class OwnThreads : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> serve) override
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
    }
    void shutdown() override
    {
        std::unique_lock lock(m_lock);
        m_changed.wait(lock, [this] { return m_running == 0; });
    }

private:
    static constexpr int MostConnections = 1000;

    std::mutex m_lock;
    std::condition_variable m_changed;
    int m_running = 0;
};

} // namespace

struct BackendServer::Listener {
    httplib::Server server;
    int socket = -1;
    std::thread thread;
};

BackendServer::BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port)
    : m_listener(std::make_unique<Listener>())
{
    httplib::Server& server = m_listener->server;
    server.set_payload_max_length(PostLimit);
    server.set_read_timeout(ReadTimeOut);
    server.set_keep_alive_timeout(1); // the end of the server waits for it
    server.new_task_queue = [] { return new OwnThreads; };
    server.set_socket_options([this](int socket) {
        httplib::default_socket_options(socket);
        m_listener->socket = socket;
    });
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
    m_port = port != 0 ? port : server.bind_to_any_port(address);
    if (m_port <= 0 || (port != 0 && !server.bind_to_port(address, port)))
        throw std::runtime_error("can't listen at " + address + ":" + std::to_string(port));
    listen(m_listener->socket, SOMAXCONN); // many clients may come at once; the library lets five wait
    m_listener->thread = std::thread([&server] { server.listen_after_bind(); });
    while (!server.is_running())
        std::this_thread::yield();
}

BackendServer::~BackendServer()
{
    m_listener->server.stop();
    m_listener->thread.join();
}
