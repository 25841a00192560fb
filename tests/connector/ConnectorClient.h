#pragma once

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/FilePersistence.h"
#include "connector/QueueExecutor.h"
#include "connector/UserRequests.h"
#include "peers/ServerScope.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/files/Resources.h"
#include "platform/objects/Time.h"
#include "platform/objects/World.h"

#include <fstream>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

using namespace OstrelConnector;

struct RequestPurchase : Request<Response> {
    static constexpr APIAttribute Api = {.uri = "commerce/buy", .description = "Buys.", .persisted = true};
    std::string product;
    REQUEST_FIELDS(RequestPurchase, Request, product)

    RequestPurchase() = default;
    explicit RequestPurchase(std::string name) : product(std::move(name)) {}
};

struct RequestPing : Request<Response> {
    static constexpr APIAttribute Api = {.uri = "test/ping", .requiresLogin = false};
    REQUEST_FIELDS(RequestPing, Request)
};

// The queue's connection to the backend. A test can cut it, or change the answers.
class Wire : public HttpExecutor {
public:
    struct Answer : HttpResponse {
        bool failed = false;
        int status = 0;
        std::string body;
        bool Done() const override { return true; }
        bool Error() const override { return failed; }
        std::string ErrorMessage() const override { return failed ? "offline" : ""; }
        int Status() const override { return status; }
        const std::string& Body() const override { return body; }
    };

    explicit Wire(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        sent.push_back(url.substr(url.find("/api/") + 5));
        lastHeaders = headers;
        lastBody = body;
        const auto answer = std::make_shared<Answer>();
        answer->failed = isOffline;
        if (isOffline) return answer;
        const auto reply = m_backend.Request(url, std::move(body), headers);
        answer->status = reply->Status();
        answer->body = reply->Body();
        if (tamper) tamper(*answer);
        return answer;
    }

    // Replaces the answer by `json`, compressed and encrypted as the backend would send it.
    void ReplaceAnswer(Answer& answer, int status, const std::string& json) const
    {
        answer.status = status;
        answer.body = Encrypt(Encryption::CompressWithGzip(json));
    }
    std::string Encrypt(const std::string& compressed) const
    {
        const std::string& salt = lastHeaders[2].second; // of the header "payload-session"
        return Encryption::Encrypt(compressed, Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey),
                                   Encryption::StringToByteArray(salt));
    }

    std::vector<std::string> sent; // URIs of requests
    Headers lastHeaders;
    std::string lastBody; // encrypted
    bool isOffline = false;
    std::function<void(Answer&)> tamper; // called for each answer of the backend, to change it

private:
    BackendExecutor m_backend;
};

// A queue that talks to a backend in this process. `Restart` ends it as a crash would and starts the next one on the
// same files.
struct ConnectorClient {
    ConnectorClient()
    {
        Backend::Options options;
        options.settings = ConnectorSettings::Current();
        options.clock = &ServerScope::UtcNow;
        backend = std::make_shared<Backend>(std::move(options));
        backend->Answer<RequestPurchase>([this](const RequestPurchase& request, BackendCall&) {
            purchases.push_back(request.product);
            return Response();
        });
        backend->Answer<RequestPing>([](const RequestPing&, BackendCall&) { return Response(); });
        wire = std::make_shared<Wire>(backend);
        Restart();
    }

    void Restart()
    {
        if (queue) queue->Persistence = nullptr; // so that the queue can't write anything as it ends
        queue.reset();
        const std::string key = Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey);
        persistence = std::make_shared<FilePersistence>((world.DataFolder() / "kestrin").string(), key);
        queue = std::make_unique<QueueExecutor>("http://localhost/api/", ConnectorSettings::Current().applicationKey,
                                                persistence, wire, key);
        queue->Version = "1.4.0";
        queue->UserAgent = "Tarnwick/Android/1.4.0";
    }

    // Runs the queue for some frames of that many seconds each. A request is sent in one frame, and answered in the
    // next.
    void Pump(int frames = 2, double seconds = 1.0 / 60)
    {
        for (int frame = 0; frame < frames; ++frame) {
            world.Step(seconds);
            queue->Pump();
        }
    }

    // Logs in as the player of that device, who is registered if necessary.
    void LogIn(const std::string& device = "phone")
    {
        auto user = std::make_shared<SessionUser>();
        user->deviceId = device;
        if (backend->GetPlayers().FindByDevice(device) == 0) backend->GetPlayers().Create(device);
        user->userId = backend->GetPlayers().FindByDevice(device);
        RequestLogin request;
        request.user = user;
        queue->QueueRequestFirst(request, /*receiver=*/nullptr);
        Pump();
        if (queue->IsLoggedOut()) throw std::runtime_error("the login failed");
    }
    void LogOut()
    {
        queue->UserId = 0;
        queue->Session.reset();
    }

    World world;
    std::vector<std::string> purchases; // the products that the backend has sold
    std::shared_ptr<Backend> backend;
    std::shared_ptr<Wire> wire;
    std::shared_ptr<FilePersistence> persistence;
    std::unique_ptr<QueueExecutor> queue;
};
