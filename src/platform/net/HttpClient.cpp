#include "platform/net/HttpClient.h"

#include "platform/objects/WorldValue.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <strings.h>
#include <sys/socket.h>

#include <algorithm>
#include <mutex>
#include <optional>
#include <thread>

namespace {

constexpr long ConnectTimeOut = 20'000; // milliseconds
constexpr long LongestIdle = 20;        // seconds; the menus send requests more often, so they keep one connection

template <auto Free>
struct Freer {
    template <typename T>
    void operator()(T* pointer) const
    {
        Free(pointer);
    }
};
using EasyHandle = std::unique_ptr<CURL, Freer<curl_easy_cleanup>>;
using HeaderList = std::unique_ptr<curl_slist, Freer<curl_slist_free_all>>;
using Form = std::unique_ptr<curl_mime, Freer<curl_mime_free>>;

struct UrlParts {
    std::string scheme;
    std::string host; // a name or an IP address
};

// Both parts are empty if the URL can't be read.
UrlParts ReadUrl(const std::string& url)
{
    const std::unique_ptr<CURLU, Freer<curl_url_cleanup>> parsed(curl_url());
    const auto part = [&](CURLUPart which) {
        char* text = nullptr;
        if (curl_url_get(parsed.get(), which, &text, 0) != CURLUE_OK) return std::string();
        const std::unique_ptr<char, Freer<curl_free>> owner(text);
        return std::string(text);
    };
    if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return {};
    return {.scheme = part(CURLUPART_SCHEME), .host = part(CURLUPART_HOST)};
}

bool IsThisMachine(std::string_view host)
{
    return host == "localhost" || host == "[::1]" ||
           (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}

// Makes the system close a connection if the server doesn't confirm what was sent: after a change of networks an open
// connection is dead without notice. Then curl sends the request again on a new connection. While an answer is awaited,
// the system sends probes, which must be confirmed, too.
int NoticeDeadConnection(void*, curl_socket_t socket, curlsocktype)
{
    constexpr unsigned int MaxUnconfirmed = 8'000; // milliseconds
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &MaxUnconfirmed, sizeof(MaxUnconfirmed));
    return CURL_SOCKOPT_OK;
}

// The value of the last header of that name, ignoring case; empty if there is none.
std::string_view FindHeader(const HttpRequest::Headers& headers, std::string_view name)
{
    for (auto header = headers.rbegin(); header != headers.rend(); ++header)
        if (header->first.size() == name.size() && strncasecmp(header->first.data(), name.data(), name.size()) == 0)
            return header->second;
    return {};
}

// A request that is being sent, with the answer received so far. Used on the worker's thread only.
class Transfer {
public:
    Transfer(HttpClient::Id id, HttpRequest request) : m_id(id), m_request(std::move(request)) {}

    HttpClient::Id Id() const { return m_id; }
    CURL* Handle() const { return m_handle.get(); }

    // Returns an empty text, or the reason why the request can't be sent.
    std::string Prepare()
    {
        const auto [scheme, host] = ReadUrl(m_request.url);
        const bool local = IsThisMachine(host);
        if (host.empty()) return "not an address: " + m_request.url;
        if (scheme != "https" && !(scheme == "http" && local))
            return "only https is allowed to other machines, not " + scheme + "://" + host;

        m_handle.reset(curl_easy_init());
        Set(CURLOPT_URL, m_request.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "https,http");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        Set(CURLOPT_SSL_VERIFYPEER, 1L);
        Set(CURLOPT_SSL_VERIFYHOST, 2L); // 2: the certificate must be for this host
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(m_request.timeOut.count()));
        Set(CURLOPT_CONNECTTIMEOUT_MS, ConnectTimeOut);
        Set(CURLOPT_MAXAGE_CONN, LongestIdle);
        Set(CURLOPT_SOCKOPTFUNCTION, &NoticeDeadConnection);
        Set(CURLOPT_TCP_KEEPALIVE, 1L);
        Set(CURLOPT_TCP_KEEPIDLE, 4L); // seconds, like the next one
        Set(CURLOPT_TCP_KEEPINTVL, 2L);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);       // closing the game doesn't wait for a name to be looked up
        if (local) Set(CURLOPT_PROXY, ""); // none, whatever the player's settings say
        Set(CURLOPT_ERRORBUFFER, m_error);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::OnBody);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::OnHeader);
        Set(CURLOPT_HEADERDATA, this);

        for (const auto& [name, value] : m_request.headers)
            AddHeader(value.empty() ? name + ";" : name + ": " + value); // curl's ";" stands for an empty value
        if (m_request.method == "GET") {
            Set(CURLOPT_FOLLOWLOCATION, 1L);
            Set(CURLOPT_MAXREDIRS, 5L);
        } else if (m_request.parts.empty()) {
            AddHeader("Expect:"); // leaves out curl's "Expect" header, which would cost a round trip before the body
            Set(CURLOPT_POST, 1L);
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(m_request.body.size()));
            Set(CURLOPT_POSTFIELDS, m_request.body.data());
        } else {
            m_form.reset(curl_mime_init(Handle()));
            for (const HttpRequest::Part& part : m_request.parts) {
                curl_mimepart* field = curl_mime_addpart(m_form.get());
                curl_mime_name(field, part.name.c_str());
                curl_mime_data(field, part.content.data(), part.content.size());
                if (part.fileName) curl_mime_filename(field, part.fileName->c_str());
                if (!part.contentType.empty()) curl_mime_type(field, part.contentType.c_str());
            }
            Set(CURLOPT_MIMEPOST, m_form.get());
        }
        Set(CURLOPT_HTTPHEADER, m_headers.get());
        return {};
    }

    HttpReply Finish(CURLcode result)
    {
        if (result != CURLE_OK) {
            m_reply = {};
            m_reply.error = m_tooLong ? "the answer is too long" : *m_error ? m_error : curl_easy_strerror(result);
            return std::move(m_reply);
        }
        long status = 0;
        curl_easy_getinfo(Handle(), CURLINFO_RESPONSE_CODE, &status);
        m_reply.status = static_cast<int>(status);
        return std::move(m_reply);
    }

private:
    template <typename T>
    void Set(CURLoption option, T value)
    {
        curl_easy_setopt(Handle(), option, value);
    }

    void AddHeader(const std::string& line)
    {
        curl_slist* const longer = curl_slist_append(m_headers.get(), line.c_str()); // contains the old list
        static_cast<void>(m_headers.release());
        m_headers.reset(longer);
    }

    // The first size that curl gives to these functions is always 1.
    static size_t OnBody(char* data, size_t, size_t size, void* self)
    {
        auto& transfer = *static_cast<Transfer*>(self);
        std::string& body = transfer.m_reply.body;
        transfer.m_tooLong = body.size() + size > transfer.m_request.replyLimit;
        if (transfer.m_tooLong) return 0; // makes curl end the transfer with an error
        body.append(data, size);
        return size;
    }

    static size_t OnHeader(char* data, size_t, size_t size, void* self)
    {
        auto& headers = static_cast<Transfer*>(self)->m_reply.headers;
        std::string_view line(data, size);
        if (line.starts_with("HTTP/")) headers.clear(); // after a redirection only the last answer counts
        const size_t colon = line.find(':');
        if (colon == line.npos) return size;
        std::string_view value = line.substr(colon + 1);
        value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
        value = value.substr(0, value.find_last_not_of(" \t\r\n") + 1);
        headers.emplace_back(line.substr(0, colon), value);
        return size;
    }

    const HttpClient::Id m_id;
    const HttpRequest m_request;
    HeaderList m_headers;
    EasyHandle m_handle;
    Form m_form; // must be freed before the handle
    char m_error[CURL_ERROR_SIZE] = {};
    bool m_tooLong = false;
    HttpReply m_reply;
};

struct WorldClient : HttpClient {
    WorldClient() : HttpClient(Dispatcher::Current()) {}
};
const WorldValue<WorldClient> s_client;

} // namespace

HttpRequest HttpRequest::GetIfChanged(std::string url, std::string etag)
{
    HttpRequest request = Get(std::move(url));
    if (!etag.empty()) request.headers.emplace_back("If-None-Match", std::move(etag));
    return request;
}

HttpRequest HttpRequest::Post(std::string url, std::string body, Headers headers)
{
    return {.method = "POST", .url = std::move(url), .headers = std::move(headers), .body = std::move(body)};
}

HttpRequest HttpRequest::PostForm(std::string url, std::vector<Part> parts, Headers headers)
{
    return {.method = "POST", .url = std::move(url), .headers = std::move(headers), .parts = std::move(parts)};
}

std::string_view HttpRequest::Header(std::string_view name) const { return FindHeader(headers, name); }

const HttpRequest::Part& HttpRequest::GetPart(std::string_view name) const
{
    static const Part None;
    const auto found = std::ranges::find(parts, name, &Part::name);
    return found == parts.end() ? None : *found;
}

std::string_view HttpReply::Header(std::string_view name) const { return FindHeader(headers, name); }

bool HttpClient::IsOnThisMachine(const std::string& url) { return IsThisMachine(ReadUrl(url).host); }

// The thread that sends the requests, with all transfers that are running.
class HttpClient::Worker {
public:
    using WhenFinished = std::function<void(Id, HttpReply)>;

    explicit Worker(WhenFinished whenFinished) : m_whenFinished(std::move(whenFinished))
    {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        static_cast<void>(ready);
        m_curl.reset(curl_multi_init());
        m_thread = std::thread(&Worker::Work, this);
    }

    ~Worker()
    {
        ChangeOrders([this] { m_ended = true; });
        m_thread.join();
    }

    void Start(Id id, HttpRequest request)
    {
        ChangeOrders([&] { m_toStart.push_back(std::make_unique<Transfer>(id, std::move(request))); });
    }

    void Cancel(Id id)
    {
        ChangeOrders([&] { m_toCancel.push_back(id); });
    }

private:
    // Changes what the main thread has ordered, and wakes the worker's thread to carry it out.
    template <typename Change>
    void ChangeOrders(Change change)
    {
        {
            std::lock_guard guard(m_lock);
            change();
        }
        curl_multi_wakeup(m_curl.get());
    }

    void Work()
    {
        while (CarryOutOrders()) {
            int running = 0;
            curl_multi_perform(m_curl.get(), &running);
            int left = 0;
            while (const CURLMsg* message = curl_multi_info_read(m_curl.get(), &left))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            constexpr int LongestWait = 60'000; // milliseconds; ends earlier if anything happens or is ordered
            curl_multi_poll(m_curl.get(), nullptr, 0, LongestWait, nullptr);
        }
        for (const auto& transfer : m_transfers)
            curl_multi_remove_handle(m_curl.get(), transfer->Handle());
        m_transfers.clear();
    }

    // Starts and cancels transfers as the main thread has ordered. Returns false once the worker must end.
    bool CarryOutOrders()
    {
        std::vector<std::unique_ptr<Transfer>> started;
        std::vector<Id> cancelled;
        {
            std::lock_guard guard(m_lock);
            if (m_ended) return false;
            started.swap(m_toStart);
            cancelled.swap(m_toCancel);
        }
        for (std::unique_ptr<Transfer>& transfer : started) {
            if (std::string fault = transfer->Prepare(); !fault.empty()) {
                m_whenFinished(transfer->Id(), {.error = std::move(fault)});
                continue;
            }
            curl_multi_add_handle(m_curl.get(), transfer->Handle());
            m_transfers.push_back(std::move(transfer));
        }
        for (const Id id : cancelled)
            Remove([&](const Transfer& transfer) { return transfer.Id() == id; });
        return true;
    }

    void Finish(CURL* handle, CURLcode result)
    {
        if (const auto transfer = Remove([&](const Transfer& other) { return other.Handle() == handle; }))
            m_whenFinished(transfer->Id(), transfer->Finish(result));
    }

    // Stops the transfer for which `test` is true, and returns it; null if there is none.
    template <typename Test>
    std::unique_ptr<Transfer> Remove(Test test)
    {
        const auto found = std::ranges::find_if(m_transfers, [&](const auto& transfer) { return test(*transfer); });
        if (found == m_transfers.end()) return nullptr;
        std::unique_ptr<Transfer> transfer = std::move(*found);
        m_transfers.erase(found);
        curl_multi_remove_handle(m_curl.get(), transfer->Handle());
        return transfer;
    }

    const WhenFinished m_whenFinished;
    std::unique_ptr<CURLM, Freer<curl_multi_cleanup>> m_curl;
    std::vector<std::unique_ptr<Transfer>> m_transfers; // used on the thread only

    std::mutex m_lock; // for the orders below
    std::vector<std::unique_ptr<Transfer>> m_toStart;
    std::vector<Id> m_toCancel;
    bool m_ended = false;

    std::thread m_thread;
};

HttpClient& HttpClient::Current() { return *s_client; }

HttpClient::HttpClient(std::shared_ptr<Dispatcher> mainThread) : m_mainThread(std::move(mainThread)) {}

HttpClient::~HttpClient() = default;

HttpClient::Id HttpClient::Send(HttpRequest request, Done done)
{
    if (!m_worker) {
        // Holds the callbacks by weak_ptr, as an answer may still be in the queue when the client is destroyed.
        const std::weak_ptr weakCallbacks = m_callbacks;
        m_worker = std::make_unique<Worker>([weakCallbacks, queue = m_mainThread](Id id, HttpReply reply) {
            queue->InvokeAsync([weakCallbacks, id, reply = std::move(reply)] {
                const auto callbacks = weakCallbacks.lock();
                // Empty if the client is destroyed or the request was cancelled.
                const auto entry = callbacks ? callbacks->extract(id) : std::map<Id, HttpClient::Done>::node_type();
                if (!entry.empty()) entry.mapped()(reply);
            });
        });
    }
    m_callbacks->emplace(++m_lastId, std::move(done));
    m_worker->Start(m_lastId, std::move(request));
    return m_lastId;
}

void HttpClient::Cancel(Id id)
{
    if (m_callbacks->erase(id) > 0) m_worker->Cancel(id);
}
