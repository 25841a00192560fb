#include "connector/EngineRequestHttpExecutor.h"

namespace OstrelConnector {

void EngineRequestHttpResponse::Finish(const HttpReply& reply)
{
    m_reply = reply;
    m_done = true;
}

std::shared_ptr<HttpResponse> EngineRequestHttpExecutor::Request(const std::string& url, std::string body,
                                                                 Headers headers)
{
    // Short, since a request that hangs, for instance after a change of networks, holds up all others.
    constexpr auto Timeout = std::chrono::seconds(20);

    HttpRequest request = HttpRequest::Post(url, std::move(body), std::move(headers));
    request.timeOut = Timeout;
    auto response = std::make_shared<EngineRequestHttpResponse>();
    HttpClient::Current().Send(std::move(request), [response](const HttpReply& reply) { response->Finish(reply); });
    return response;
}

std::unique_ptr<HttpExecutor> HttpExecutorFactory::Create() { return std::make_unique<EngineRequestHttpExecutor>(); }

} // namespace OstrelConnector
