/*
 * Forwards each request to the local backend at once and wraps the answer, so that only its
 * completion is held back. Status, body and errors pass straight through the wrapper.
 */
#pragma once

#include "peers/LocalPeers.h"
#include "peers/backend/BackendExecutor.h"
#include "platform/objects/Time.h"

#include <memory>
#include <string>
#include <utility>

// The road to the backend, on which each answer takes a while.
class SlowRoad : public OstrelConnector::HttpExecutor {
public:
    std::shared_ptr<OstrelConnector::HttpResponse> Request(const std::string& url, std::string body,
                                                           Headers headers) override
    {
        lastAsked = url;
        // The time is fixed per request, so a change of `seconds` affects only later ones: with 2
        // at time 10, this answer comes at 12.
        return std::make_shared<LateAnswer>(m_backend.Request(url, std::move(body), std::move(headers)),
                                            Time::Now() + seconds);
    }

    double seconds = 0;
    std::string lastAsked;

private:
    struct LateAnswer : OstrelConnector::HttpResponse {
        LateAnswer(std::shared_ptr<HttpResponse> answer, double comesAt) : answer(std::move(answer)), comesAt(comesAt)
        {
        }
        // Both must hold, since the backend may need longer than the delay.
        bool Done() const override { return Time::Now() >= comesAt && answer->Done(); }
        bool Error() const override { return answer->Error(); }
        std::string ErrorMessage() const override { return answer->ErrorMessage(); }
        int Status() const override { return answer->Status(); }
        const std::string& Body() const override { return answer->Body(); }

        std::shared_ptr<HttpResponse> answer;
        double comesAt;
    };

    BackendExecutor m_backend{LocalPeers::Current().GetBackend()};
};
