/*
 * Passes requests to the local backend and spoils the answers as the public flags say, which a
 * test can change between requests. A broken or refused request never reaches the backend, but one
 * whose answer is lost does.
 */
#pragma once

#include "peers/LocalPeers.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/objects/Time.h"
#include "tests/support/LostAnswer.h"

#include <memory>
#include <string>
#include <utility>

// The road to the backend: slow, broken, or one that loses the first answer to every purchase.
class PurchaseRoad : public OstrelConnector::HttpExecutor {
public:
    using HttpResponse = OstrelConnector::HttpResponse;

    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override
    {
        if (isBroken) return std::make_shared<LostAnswer>();
        const bool isPurchase = url.find("/commerce/purchase") != url.npos;
        if (isPurchase && isRefusing) return std::make_shared<GatewayAnswer>();
        const auto answer = m_backend.Request(url, std::move(body), std::move(headers));
        // Flips with each purchase while `losesAnswers` is set: the first answer is lost, the
        // second arrives, the third is lost. So a purchase and its retry pair up only if no other
        // purchase comes between them.
        if (isPurchase && losesAnswers && std::exchange(m_loses, !m_loses)) return std::make_shared<LostAnswer>();
        // Fixes the time of arrival now: with a delay of 3 at second 10, `Done` stays false until
        // 13, even if `delay` changes meanwhile.
        return std::make_shared<LateAnswer>(answer, Time::Now() + delay);
    }

    bool isBroken = false;
    bool isRefusing = false; // purchases: a gateway answers, and nobody behind it
    bool losesAnswers = false;
    double delay = 0; // seconds

private:
    struct GatewayAnswer : LostAnswer {
        bool Error() const override { return false; }
        int Status() const override { return 503; }
    };
    struct LateAnswer : HttpResponse {
        LateAnswer(std::shared_ptr<HttpResponse> answer, double time) : m_answer(std::move(answer)), m_time(time) {}
        bool Done() const override { return Time::Now() >= m_time && m_answer->Done(); }
        bool Error() const override { return m_answer->Error(); }
        std::string ErrorMessage() const override { return m_answer->ErrorMessage(); }
        int Status() const override { return m_answer->Status(); }
        const std::string& Body() const override { return m_answer->Body(); }

        const std::shared_ptr<HttpResponse> m_answer;
        const double m_time;
    };

    bool m_loses = true;
    // Looked up once, when the road is made.
    BackendExecutor m_backend{LocalPeers::Current().GetBackend()};
};
