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

// Connects to the backend, with faults on demand.
class Wire : public HttpExecutor {
public:
    struct Answer : HttpResponse {
        bool failed = false;
        int status = 0;
        std::string body;
        bool Done() const override { return true; }
        bool Error() const override { return failed; }
        std::string ErrorMessage() const override { return failed ? "unplugged" : ""; }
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
        answer->failed = unplugged;
        if (unplugged) return answer;
        const auto reply = m_backend.Request(url, std::move(body), headers);
        answer->status = reply->Status();
        answer->body = reply->Body();
        if (tamper) tamper(*answer);
        return answer;
    }

    // Replaces the answer by `json`, packed as the backend would send it.
    void Say(Answer& answer, int status, const std::string& json) const
    {
        answer.status = status;
        answer.body = Seal(Encryption::CompressWithGzip(json));
    }
    std::string Seal(const std::string& packed) const
    {
        return Encryption::Encrypt(packed, Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey),
                                   Encryption::StringToByteArray(lastHeaders[2].second));
    }

    std::vector<std::string> sent;
    Headers lastHeaders;
    std::string lastBody;
    bool unplugged = false;
    std::function<void(Answer&)> tamper;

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
        if (queue) queue->Persistence = nullptr; // what it hasn't written by now is lost
        queue.reset();
        const std::string key = Encryption::StringToByteArray(ConnectorSettings::Current().sharedKey);
        persistence = std::make_shared<FilePersistence>((world.DataFolder() / "kestrin").string(), key);
        queue = std::make_unique<QueueExecutor>("http://localhost/api/", ConnectorSettings::Current().applicationKey,
                                                persistence, wire, key);
        queue->Version = "1.4.0";
        queue->UserAgent = "Tarnwick/Android/1.4.0";
    }

    void Pump(int frames = 2, double seconds = 1.0 / 60)
    {
        for (int frame = 0; frame < frames; ++frame) {
            world.Step(seconds);
            queue->Pump();
        }
    }

    // As the player of that device; registers it at first.
    void LogIn(const std::string& device = "phone")
    {
        auto user = std::make_shared<SessionUser>();
        user->deviceId = device;
        if (backend->GetPlayers().FindByDevice(device) == 0) backend->GetPlayers().Create(device);
        user->userId = backend->GetPlayers().FindByDevice(device);
        RequestLogin request;
        request.user = user;
        queue->QueueRequestFirst(request, nullptr);
        Pump();
        if (queue->IsLoggedOut()) throw std::runtime_error("the login failed");
    }
    void LogOut()
    {
        queue->UserId = 0;
        queue->Session.reset();
    }

    World world;
    std::vector<std::string> purchases;
    std::shared_ptr<Backend> backend;
    std::shared_ptr<Wire> wire;
    std::shared_ptr<FilePersistence> persistence;
    std::unique_ptr<QueueExecutor> queue;
};
