#include "platform/net/HttpServer.h"

#include "platform/log/Debug.h"
#include "platform/net/SocketServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <sys/socket.h>

#include <array>
#include <chrono>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

constexpr std::chrono::seconds LongestTransfer{20}; // for a client to send its request, and to receive its answer
constexpr size_t LongestBody = 1 << 20;             // bytes
// A body that is too long is read up to here, without being kept, so that the client gets an answer.
constexpr size_t MostReadOfBody = 16 << 20;
constexpr size_t MostDeadlines = 400; // slow clients at the same time

// A request that is being received.
struct IncomingRequest {
    HttpRequest request;
    size_t bodySize = 0; // including the bytes beyond `LongestBody`, which aren't kept
};

const char* TextOf(const char* text) { return text ? text : ""; }

int SocketOf(MHD_Connection* connection)
{
    return MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
}

std::string AddressOf(MHD_Connection* connection)
{
    const sockaddr* address = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
    std::array<char, INET_ADDRSTRLEN> text{};
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, text.data(), text.size());
    return text.data();
}

// The text between `before` and `after`, or from `before` to the end. Nothing if `before` isn't there.
std::optional<std::string> TextBetween(std::string_view text, std::string_view before, std::string_view after)
{
    const size_t begin = text.find(before);
    if (begin == text.npos) return {};
    text.remove_prefix(begin + before.size());
    return std::string(text.substr(0, text.find(after)));
}

// Reads the complete parts of a form. libmicrohttpd's own reader isn't used, as it leaks memory if a client nests
// forms.
std::vector<HttpRequest::Part> ReadForm(std::string_view type, std::string_view form)
{
    constexpr std::string_view HeadEnd = "\r\n\r\n";
    std::vector<HttpRequest::Part> parts;
    const auto boundary = TextBetween(type, "boundary=", ";");
    const std::string border = "\r\n--" + boundary.value_or(""); // the first one lacks the line break
    if (!boundary || !form.starts_with(border.substr(2))) return parts;
    form.remove_prefix(border.size() - 2);
    for (size_t end; (end = form.find(border)) != form.npos; form.remove_prefix(end + border.size())) {
        const std::string_view part = form.substr(0, end);
        const size_t headSize = part.find(HeadEnd);
        if (headSize == part.npos) continue;
        const std::string_view head = part.substr(0, headSize);
        parts.push_back({.name = TextBetween(head, " name=\"", "\"").value_or(""),
                         .content = std::string(part.substr(headSize + HeadEnd.size())),
                         .fileName = TextBetween(head, " filename=\"", "\""),
                         .contentType = TextBetween(head, "Content-Type: ", "\r\n").value_or("")});
    }
    return parts;
}

} // namespace

// Called by libmicrohttpd.
struct HttpServer::Callbacks {
    static MHD_Result AddHeader(void* request, MHD_ValueKind, const char* name, const char* value)
    {
        static_cast<HttpRequest*>(request)->headers.emplace_back(name, TextOf(value));
        return MHD_YES;
    }

    // Called once when the headers are there, then for each piece of the body, and finally, with no data, for the
    // answer.
    static MHD_Result OnRequest(void* self, MHD_Connection* connection, const char* path, const char* method,
                                const char*, const char* data, size_t* size, void** context)
    {
        if (!*context) {
            auto* begun = new IncomingRequest{.request = {.method = method, .url = path}};
            *context = begun;
            MHD_get_connection_values(connection, MHD_HEADER_KIND, AddHeader, &begun->request);
            static_cast<HttpServer*>(self)->StartDeadline(connection);
            return MHD_YES;
        }
        auto& [request, bodySize] = *static_cast<IncomingRequest*>(*context);
        if (*size > 0) {
            bodySize += *size;
            if (bodySize <= LongestBody) request.body.append(data, *size);
            *size = 0; // tells libmicrohttpd that all bytes were read
            return bodySize <= MostReadOfBody ? MHD_YES : MHD_NO;
        }
        HttpReply reply{.status = 413}; // the body is too long
        if (bodySize <= LongestBody) reply = static_cast<HttpServer*>(self)->AnswerSafely(request, connection);
        MHD_Response* response =
            MHD_create_response_from_buffer(reply.body.size(), reply.body.data(), MHD_RESPMEM_MUST_COPY);
        for (const auto& [name, value] : reply.headers)
            MHD_add_response_header(response, name.c_str(), value.c_str());
        const MHD_Result result = MHD_queue_response(connection, static_cast<unsigned int>(reply.status), response);
        MHD_destroy_response(response);
        return result;
    }

    // Also called if the client has disconnected before.
    static void OnAnswered(void*, MHD_Connection*, void** context, MHD_RequestTerminationCode)
    {
        delete static_cast<IncomingRequest*>(*context);
    }

    static void OnConnection(void* self, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code)
    {
        auto& server = *static_cast<HttpServer*>(self);
        code == MHD_CONNECTION_NOTIFY_STARTED ? server.StartDeadline(connection) : server.EndDeadline(connection);
    }
};

// Each client has a thread, so that an answer that takes long delays no others. libmicrohttpd's own time limit isn't
// used: in older versions, silent clients keep such threads busy. libmicrohttpd gets port 0, which it ignores, and a
// socket from `Listen`, which writes the real port into `m_port`. The first two null pointers: it refuses no clients.
HttpServer::HttpServer(const std::string& address, int port, Answer answer)
    : m_port(port),
      m_answer(std::move(answer)),
      m_daemon(MHD_start_daemon(MHD_USE_THREAD_PER_CONNECTION | MHD_USE_INTERNAL_POLLING_THREAD | MHD_USE_POLL, 0,
                                nullptr, nullptr, Callbacks::OnRequest, this, MHD_OPTION_LISTEN_SOCKET,
                                SocketServer::Listen(address, m_port), MHD_OPTION_NOTIFY_COMPLETED,
                                Callbacks::OnAnswered, nullptr, MHD_OPTION_NOTIFY_CONNECTION, Callbacks::OnConnection,
                                this, MHD_OPTION_END))
{
    if (!m_daemon) throw std::runtime_error("can't start an HTTP server on " + address + ":" + std::to_string(m_port));
    m_timeoutThread = std::jthread([this](const std::stop_token& end) { DisconnectSlowClients(end); });
}

HttpServer::~HttpServer() { MHD_stop_daemon(m_daemon); }

HttpReply HttpServer::AnswerSafely(HttpRequest& request, MHD_Connection* connection)
{
    EndDeadline(connection); // the client has sent everything, and now waits for the server
    HttpReply reply{.status = 500};
    try {
        request.parts = ReadForm(request.Header("Content-Type"), request.body);
        reply = m_answer(request, AddressOf(connection));
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
    }
    StartDeadline(connection);
    return reply;
}

void HttpServer::StartDeadline(MHD_Connection* connection)
{
    EndDeadline(connection);
    const std::lock_guard guard(m_lock);
    m_deadlines.push_back({SocketOf(connection), std::chrono::steady_clock::now() + LongestTransfer});
    // However many slow clients there are, they mustn't keep others out.
    if (m_deadlines.size() > MostDeadlines) DisconnectSlowest();
}

void HttpServer::EndDeadline(MHD_Connection* connection)
{
    const std::lock_guard guard(m_lock);
    std::erase_if(m_deadlines, [&](const Deadline& client) { return client.socket == SocketOf(connection); });
}

void HttpServer::DisconnectSlowClients(const std::stop_token& end)
{
    std::unique_lock lock(m_lock);
    while (!end.stop_requested()) {
        while (!m_deadlines.empty() && m_deadlines.front().end < std::chrono::steady_clock::now())
            DisconnectSlowest();
        // Waits for a second, or until the server is destroyed.
        m_stopRequested.wait_for(lock, end, std::chrono::seconds(1), [] { return false; });
    }
}

// The socket is still open: before libmicrohttpd closes a socket, it calls `OnConnection`, which removes the deadline.
void HttpServer::DisconnectSlowest()
{
    shutdown(m_deadlines.front().socket, SHUT_RDWR);
    m_deadlines.pop_front();
}
