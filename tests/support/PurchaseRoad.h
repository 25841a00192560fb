#pragma once

#include "peers/LocalPeers.h"
#include "peers/backend/BackendExecutor.h"
#include "tests/support/LostAnswer.h"

#include <memory>
#include <string>
#include <utility>

// The road to the backend: broken, or one that loses the first answer to every purchase.
class PurchaseRoad : public OstrelConnector::HttpExecutor {
public:
    std::shared_ptr<OstrelConnector::HttpResponse> Request(const std::string& url, std::string body,
                                                           Headers headers) override
    {
        if (isBroken) return std::make_shared<LostAnswer>();
        const auto answer = m_backend.Request(url, std::move(body), std::move(headers));
        const bool isPurchase = url.find("/commerce/purchase") != url.npos;
        return isPurchase && losesAnswers && std::exchange(m_loses, !m_loses) ? std::make_shared<LostAnswer>() : answer;
    }

    bool isBroken = false;
    bool losesAnswers = false;

private:
    bool m_loses = true;
    BackendExecutor m_backend{LocalPeers::Current().GetBackend()};
};
