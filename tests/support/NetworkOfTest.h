#pragma once

#include "peers/LocalPeers.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "tests/support/LostAnswer.h"

#include <memory>
#include <string>
#include <utility>

// The connection to the backend, which a test can make slow, break, or let lose every other answer to a purchase.
class NetworkOfTest : public BackendExecutor {
public:
    using HttpResponse = OstrelConnector::HttpResponse;

    explicit NetworkOfTest(double delay = 0) : BackendExecutor(LocalPeers::Current().GetBackend()), delay(delay) {}

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        lastUrl = url;
        const bool* isHeld = IsPurchase(url) ? &holdsPurchases : nullptr;
        return std::make_shared<LateAnswer>(Travel(url, std::move(body), std::move(headers)), Time::Now() + delay,
                                            isHeld);
    }
    // Pictures.
    void Send(HttpRequest request, HttpClient::Done done) override
    {
        const auto bring = [done = std::move(done), wait = static_cast<float>(delay)](const HttpReply& reply) {
            KestrinHost::Instance()->CallLater(wait, [done, reply] { done(reply); });
        };
        if (isBroken)
            bring({.error = "lost"});
        else
            BackendExecutor::Send(std::move(request), bring);
    }

    bool isBroken = false;
    bool failsPurchases = false; // purchases: a gateway answers, and nobody behind it
    bool losesAnswers = false;
    bool holdsPurchases = false; // while it is set, nobody hears how they went
    double delay;                // seconds
    std::string lastUrl;

private:
    struct GatewayAnswer : LostAnswer {
        bool Error() const override { return false; }
        int Status() const override { return 503; }
    };
    struct LateAnswer : HttpResponse {
        LateAnswer(std::shared_ptr<HttpResponse> answer, double time, const bool* isHeld)
            : m_answer(std::move(answer)), m_time(time), m_isHeld(isHeld)
        {
        }
        bool Done() const override { return !(m_isHeld && *m_isHeld) && Time::Now() >= m_time && m_answer->Done(); }
        bool Error() const override { return m_answer->Error(); }
        std::string ErrorMessage() const override { return m_answer->ErrorMessage(); }
        int Status() const override { return m_answer->Status(); }
        const std::string& Body() const override { return m_answer->Body(); }

        const std::shared_ptr<HttpResponse> m_answer;
        const double m_time;
        const bool* const m_isHeld;
    };

    static bool IsPurchase(const std::string& url) { return url.find("/commerce/purchase") != url.npos; }

    std::shared_ptr<HttpResponse> Travel(const std::string& url, std::string body, Headers headers)
    {
        if (isBroken) return std::make_shared<LostAnswer>();
        const bool isPurchase = IsPurchase(url);
        if (isPurchase && failsPurchases) return std::make_shared<GatewayAnswer>();
        auto answer = BackendExecutor::Request(url, std::move(body), std::move(headers));
        if (isPurchase && losesAnswers && std::exchange(m_loses, !m_loses)) return std::make_shared<LostAnswer>();
        return answer;
    }

    bool m_loses = true;
};
