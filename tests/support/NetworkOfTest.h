#pragma once

#include "peers/LocalPeers.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "tests/support/LostAnswer.h"

#include <memory>
#include <string>
#include <utility>

// A connection to the backend that a test can slow down, break, or make lose answers.
class NetworkOfTest : public BackendExecutor {
public:
    using HttpResponse = OstrelConnector::HttpResponse;

    explicit NetworkOfTest(double delay = 0) : BackendExecutor(LocalPeers::Current().GetBackend()), delay(delay) {}

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        lastUrl = url;
        const bool* isHeld = IsPurchase(url) ? &holdsPurchases : nullptr; // a pointer, as the test changes it later
        return std::make_shared<LateAnswer>(SendToBackend(url, std::move(body), std::move(headers)),
                                            Time::Now() + delay, isHeld);
    }
    // Loads pictures. All other requests go through `Request`.
    void Send(HttpRequest request, HttpClient::Done done) override
    {
        const auto answer = [done = std::move(done), wait = static_cast<float>(delay)](const HttpReply& reply) {
            KestrinHost::Instance()->CallLater(wait, [done, reply] { done(reply); });
        };
        if (isBroken)
            answer({.error = "lost"});
        else
            BackendExecutor::Send(std::move(request), answer);
    }

    bool isBroken = false;       // no request reaches the backend
    bool failsPurchases = false; // status 503, as from a gateway whose backend is down
    bool losesAnswers = false;   // every other answer to a purchase; the backend carries out all of them
    bool holdsPurchases = false; // delays the answers to purchases until this is false again
    double delay;                // of each answer, in seconds
    std::string lastUrl;         // of the latest request, but not of pictures

private:
    struct GatewayAnswer : LostAnswer {
        bool Error() const override { return false; }
        int Status() const override { return 503; }
    };
    struct LateAnswer : HttpResponse {
        LateAnswer(std::shared_ptr<HttpResponse> answer, double arrival, const bool* isHeld)
            : m_answer(std::move(answer)), m_arrival(arrival), m_isHeld(isHeld)
        {
        }
        bool Done() const override { return !(m_isHeld && *m_isHeld) && Time::Now() >= m_arrival && m_answer->Done(); }
        bool Error() const override { return m_answer->Error(); }
        std::string ErrorMessage() const override { return m_answer->ErrorMessage(); }
        int Status() const override { return m_answer->Status(); }
        const std::string& Body() const override { return m_answer->Body(); }

        const std::shared_ptr<HttpResponse> m_answer;
        const double m_arrival;
        const bool* const m_isHeld;
    };

    static bool IsPurchase(const std::string& url) { return url.find("/commerce/purchase") != url.npos; }

    std::shared_ptr<HttpResponse> SendToBackend(const std::string& url, std::string body, Headers headers)
    {
        if (isBroken) return std::make_shared<LostAnswer>();
        const bool isPurchase = IsPurchase(url);
        if (isPurchase && failsPurchases) return std::make_shared<GatewayAnswer>();
        auto answer = BackendExecutor::Request(url, std::move(body), std::move(headers));
        if (isPurchase && losesAnswers && std::exchange(m_losesNextAnswer, !m_losesNextAnswer))
            return std::make_shared<LostAnswer>();
        return answer;
    }

    bool m_losesNextAnswer = true; // changes with each purchase while `losesAnswers` is set
};
